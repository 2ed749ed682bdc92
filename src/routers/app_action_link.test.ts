import { expect, test, vi } from 'vitest'
import { logger } from '../lib_base/log/x_log'
import { appNavigator } from '../lib_base/routers/navigator'
import { ImChatRouteArgs } from '../model/im/im_chat_route_args'
import type { LiveRoomRouteArgs } from '../model/live_room/live_room_route_args'
import {
  describeActionLinkForLog,
  describeActionLinkTargetForLog,
  isSupportedAppActionLink,
  resolveAppActionLinkTarget,
  resolveNoticeTarget,
} from './app_action_link'
import { buildWebViewPageArgumentsForActionLink, openAppActionLink } from './app_link_navigation'

const web = (webUrl: string) => ({ kind: 'web', webUrl })
const page = (routeName: string, routeArguments?: unknown) => ({
  kind: 'appRoute',
  routeName,
  routeArguments,
})

test.each([
  [' HTTPS://a.cn/x?y=1 ', web('HTTPS://a.cn/x?y=1')],
  ['/activity/index', web('http://localhost/activity/index')],
  ['https://a.cn/%B8%B4%CF%B0/50%off', web('https://a.cn/%B8%B4%CF%B0/50%off')],
  ['veltrano://orders/detail?serviceOrderId=9&x=1', page('/orders/detail', { serviceOrderId: '9' })],
  ['veltrano:///orders/detail?serviceOrderId=9', page('/orders/detail', { serviceOrderId: '9' })],
  ['app:orders/detail?serviceOrderId=1&serviceOrderId=%209', page('/orders/detail', { serviceOrderId: '9' })],
  ['app:home', page('/home')],
  ['veltrano://wallet/income/records?initialFilter=WITHDRAW', page('/wallet/income/records')],
  ['veltrano://orders/center', page('/orders/center')],
  [
    'veltrano://orders/center?initialTab=COMPANION&%20=1',
    page('/orders/center', { initialTab: 'COMPANION' }),
  ],
  [
    'veltrano://companion/space?userId=7&initialTab=&selfView=1',
    page('/companion/space', { userId: '7', selfView: '1' }),
  ],
  ['veltrano://chat/detail?targetUserId=7', page('/chat/detail', new ImChatRouteArgs({ targetUserId: '7' }))],
])('%s opens its target', (link, target) => {
  expect(resolveAppActionLinkTarget(link)).toEqual(target)
})

test('a link to a voice room brings what it knows of the room', () => {
  const link =
    'veltrano://live-room?roomId=r1&roomType=odd&roomName=%E5%A4%9C&memberAvatarUrls=a,%20,b&memberAvatarUrls=c'
  const target = resolveAppActionLinkTarget(link) as { routeArguments: LiveRoomRouteArgs }
  expect(target.routeArguments).toMatchObject({ roomId: 'r1', initialRoomType: 'audio11Seat' })
  expect(target.routeArguments.initialPreviewRoom).toMatchObject({
    summary: { roomName: '夜' },
    header: { visitorAvatars: ['a', 'b', 'c'] },
  })
})

test.each([
  '',
  '  ',
  'mailto:a@b.cn',
  'javascript:alert(1)',
  '/javascript:alert(1)',
  'https://[',
  'veltrano:',
  'app://',
  'veltrano://live-room',
  'veltrano://companion/space?userId=%20',
  'veltrano://auth/profile-setup',
  'veltrano://constructor',
  'veltrano://%E0%A4%A',
])('"%s" is unsupported', (link) => {
  expect(isSupportedAppActionLink(link)).toBe(false)
})

const order = { serviceOrderId: 9, bizType: 'ORDER_STATUS' }

test.each([
  ['/orders/detail', page('/orders/detail', { serviceOrderId: '9' })],
  [' /orders/refund/apply?serviceOrderId=10 ', page('/orders/refund/apply', { serviceOrderId: '10' })],
  ['veltrano://orders/refund/detail', page('/orders/refund/detail', { serviceOrderId: '9' })],
  ['/invite-order/detail', { kind: 'unsupported' }],
  ['/wallet/income', page('/wallet/income')],
  ['/companion/score?from=notice', page('/companion/score?from=notice')],
  ['https://a.cn/rules', web('https://a.cn/rules')],
  [' ', { kind: 'unsupported' }],
])('a notice about an order leads to %s', (path, target) => {
  expect(resolveNoticeTarget(path, order)).toEqual(target)
})

test('an invitation knows the room from its path or from what it is about', () => {
  const about = { roomId: 'r1', roomName: '夜', coverAsset: 'c', memberAvatarUrls: ['a', '', 'b'] }
  const roomOf = (path: string) => {
    const { routeArguments } = resolveNoticeTarget(path, about) as { routeArguments: LiveRoomRouteArgs }
    const { summary, header } = routeArguments.initialPreviewRoom!
    return [routeArguments.roomId, summary.roomName, summary.coverUrl, header.visitorAvatars.join()]
  }
  expect(roomOf('/live-room')).toEqual(['r1', '夜', 'c', 'a,b'])
  expect(roomOf('/live-room?roomId=r2&memberAvatarUrls=x,y')).toEqual(['r2', '夜', 'c', 'x,y'])
  expect(resolveNoticeTarget('/live-room', {})).toEqual({ kind: 'unsupported' })
})

test('a web page learns who is signed in only when the link says so, and never over plain http', () => {
  const args = (url: string, inject: boolean) =>
    buildWebViewPageArgumentsForActionLink(url, ' token ', inject, '活动')
  expect(args('https://act.cn/x', true)).toEqual({
    url: 'https://act.cn/x',
    title: '活动',
    fallbackTitle: '活动',
    preferPageTitle: false,
    authCookie: { name: 'vt_app_token', value: 'token', domains: ['act.cn', 'localhost'], path: '/' },
  })
  expect(args('https://act.cn/x', false)).not.toHaveProperty('authCookie')
  expect(args('http://act.cn/x', true)).not.toHaveProperty('authCookie')
})

test('opening a link is logged without what its query carries', async () => {
  const lines: string[] = []
  const keep = (line: string) => void lines.push(line)
  vi.spyOn(logger, 'info').mockImplementation(keep)
  vi.spyOn(logger, 'warning').mockImplementation(keep)
  const push = vi.spyOn(appNavigator, 'push').mockResolvedValue(undefined)
  const link = 'veltrano://orders/detail?serviceOrderId=9&from=push'
  expect(describeActionLinkForLog(link)).toBe(
    'scheme=veltrano path=orders/detail queryKeys=from,serviceOrderId',
  )
  expect(describeActionLinkTargetForLog(resolveAppActionLinkTarget(link))).toBe(
    'kind=appRoute route=/orders/detail',
  )
  expect(await openAppActionLink(link)).toBe(true)
  expect(await openAppActionLink('https://a.cn/?code=secret')).toBe(true)
  expect(await openAppActionLink('mailto:x?code=secret')).toBe(false)
  expect(push.mock.calls.map(([name]) => name)).toEqual(['/orders/detail', '/webViewPage'])
  expect(lines).toHaveLength(5)
  expect(lines.join()).not.toMatch(/secret|=9/)
  vi.restoreAllMocks()
})
