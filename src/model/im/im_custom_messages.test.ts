import { expect, test } from 'vitest'
import type { ImMessage } from '../../platform/im/im_message'
import { ImCallMessageContent } from './im_call_message_content'
import {
  callMessageContentForMessage,
  giftMessageContentForMessage,
  isHiddenImMessage,
  logUploadCommandForMessage,
  sysNotifyMessageContentForMessage,
} from './im_custom_messages'
import { ImGiftCustomMessage } from './im_gift_custom_message'
import { ImGiftMessageContent } from './im_gift_message_content'

const base = { conversationType: 'private', targetId: 'peer' } as const
const native = (messageIdentifier: string, fields?: Record<string, unknown>, more?: object) =>
  ({ ...base, messageType: 'nativeCustom', messageIdentifier, fields, ...more }) as ImMessage

test('a gift is found in every shape that the engine hands over', () => {
  const gift = { giftName: '玫瑰', giftPriceDiamond: 10, giftCount: 3 }
  const text = JSON.stringify(gift)
  const shapes: ImMessage[] = [
    native('KQ:Gift ', gift),
    native('KQ:Gift', undefined, { content: text }),
    native('KQ:Gift', { data: JSON.stringify({ content: gift }) }),
    { ...base, messageType: 'custom', identifier: 'KQ:Gift', fields: gift },
    { ...base, messageType: 'unknown', objectName: 'KQ:Gift', rawData: text },
    ImGiftCustomMessage.decodeFromMap({ ...base, objectName: 'KQ:Gift', rawData: text }),
  ]
  for (const shape of shapes) {
    const content = giftMessageContentForMessage(shape)
    expect(content?.previewText).toBe('[礼物] 玫瑰 x3')
    expect(content?.totalPriceDiamond).toBe(30)
  }
  expect(giftMessageContentForMessage(native('KQ:Gift', {}))).toMatchObject({
    giftName: '礼物',
    giftCount: 1,
  })
  expect(giftMessageContentForMessage(native('KQ:Gift', undefined, { content: 'no json' }))).toBeUndefined()
  expect(giftMessageContentForMessage(native('KQ:Other', gift))).toBeUndefined()
})

test('a gift survives its own map form', () => {
  const gift = ImGiftMessageContent.fromJson({
    giftId: 'g1',
    giftCount: 1000,
    animationResource: { url: 'https://a/b.mp4', format: 'VAP_MP4' },
  })
  expect(gift).toMatchObject({ giftCount: 999, animationUrl: 'https://a/b.mp4' })
  expect('clientRequestId' in gift.toJson()).toBe(false)
  const again = giftMessageContentForMessage(native('KQ:Gift', gift.toJson()))
  expect(again?.toJson()).toEqual(gift.toJson())
  expect(again?.animationResource.format).toBe('vapMp4')
})

test('wrappers around wrappers end somewhere', () => {
  let payload: object = { giftName: '深' }
  for (let depth = 0; depth < 20_000; depth++) payload = { content: payload }
  expect(giftMessageContentForMessage(native('KQ:Gift', { content: payload }))?.giftName).toBe('礼物')
})

test.each([
  [{ durationSeconds: -5, outcome: 'connected_completed' }, '语音通话 00:00', '通话时长 00:00'],
  [{ durationSeconds: 3661, outcome: 0, mediaMode: 1 }, '视频通话 61:01', '通话时长 61:01'],
  [{ outcome: 'CALLER_CANCELLED' }, '语音通话 已取消', '对方已取消', '已取消'],
  [{ outcome: 'CALLEE_BUSY', mediaMode: 'AUDIO_VIDEO' }, '视频通话 忙线中', '忙线中', '对方忙线中'],
  [{ outcome: 'calleerejected', mediaMode: '' }, '语音通话 已拒绝', '已拒绝', '对方已拒绝'],
  [{ outcome: 'something' }, '语音通话 设备不支持', '设备暂不支持通话'],
])('a call reads %j as %s', (fields, preview, toCalled, toCaller = toCalled) => {
  const call = callMessageContentForMessage(native('KQ:CallSummary', { ...fields, sentTime: 7 }))
  expect(call).toMatchObject({ previewText: preview, sentAtMillis: 7 })
  expect([call?.bubbleSubtitle(false), call?.bubbleSubtitle(true)]).toEqual([toCalled, toCaller])
  expect(ImCallMessageContent.fromJson(call?.toJson() ?? {})).toEqual(call)
})

test('only the system account is taken at its word', () => {
  const notice = (fields: object, senderUserId?: string) =>
    sysNotifyMessageContentForMessage(
      native('KQ:SysNotify', fields as Record<string, unknown>, { senderUserId }),
    )
  const order = {
    content: '有人抢单',
    bizType: 'INVITE_ORDER_BID_CREATED',
    button: { text: '查看', path: '/orders/detail?id=1' },
    extra: '{"inviteOrderId":"9"}',
  }
  expect(notice(order, 'VT_SYS_001')).toMatchObject({
    bizType: 'INVITE_ORDER_BID_CREATED',
    hasButton: true,
    inviteOrderId: '9',
  })
  expect(notice(order, '42')).toMatchObject({ content: '有人抢单', bizType: '', hasButton: false })

  const invite = (path: string) =>
    notice({ content: '来玩', bizType: 'LIVE_ROOM_INVITE', button: { text: '进入', path } }, '42')
  expect(invite('/live-room?roomId=1')?.button?.path).toBe('/live-room?roomId=1')
  expect(invite('/wallet/diamond')).toMatchObject({ bizType: 'LIVE_ROOM_INVITE', hasButton: false })
  const pictures = (at: string) => ({ cover: `${at}/a.png`, memberAvatarUrls: `assets/a.webp,${at}/b.png` })
  const isShown = (at: string) => {
    const path = `/live-room?${new URLSearchParams({ roomId: '1', ...pictures(at) })}`
    const fields = { bizType: 'LIVE_ROOM_INVITE', button: { text: '进入', path }, extra: pictures(at) }
    const { button, extra } = notice(fields, '42')!
    return [button?.path === path, extra.cover !== undefined, extra.memberAvatarUrls !== undefined]
  }
  for (const phone of ['http://127.0.0.1', 'http://b.localhost'])
    expect(isShown(phone), phone).toEqual([true, true, true])
  for (const stranger of [
    'http://localhost:9999',
    'https://localhost.example',
    ' HTTP://10.0.0.1',
    'data:image/png;base64,AAAA',
  ])
    expect(isShown(stranger), stranger).toEqual([false, false, false])
  expect(notice({ content: '', button: { text: '看', path: ' ' } }, 'VT_SYS_001')).toMatchObject({
    previewText: '[系统通知]',
    hasButton: false,
  })
})

test('a log command is read under both names and hidden from chats', () => {
  const message = native('KQ:LogUploadCommand', { action: ' request_upload ', task_id: 't1' })
  expect(logUploadCommandForMessage(message)).toMatchObject({ taskId: 't1', isRequestUpload: true })
  expect(isHiddenImMessage(message)).toBe(true)
  expect(isHiddenImMessage(native('KQ:Gift'))).toBe(false)
})
