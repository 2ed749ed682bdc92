import { expect, test } from 'vitest'
import {
  SkillCompanionListItem,
  SkillCompanionListPageResp,
  SkillCompanionVoiceRoom,
} from './skill_companion_list_models'

const read = (json: object) => SkillCompanionListItem.fromJson({ userId: '7', ...json })
const companions = (count: number) => Array.from({ length: count }, (_, at) => ({ userId: at + 1 }))
const page = (data: unknown) => SkillCompanionListPageResp.fromDynamic(data)

test.each([
  [{ list: companions(20), page: 1, size: 20, total: 45 }, true],
  [{ list: companions(20), page: 1, size: 20, total: 20 }, false],
  [{ list: companions(19), page: 1, size: 20, total: 45 }, false],
  [{ list: companions(1), noMore: '0' }, true],
  [{ list: companions(1), hasMore: 'no', noMore: false }, false],
])('whether there is more after %#', (companionPage, hasMore) => {
  expect(page({ companionPage }).hasMore).toBe(hasMore)
})

test('a page may be a bare list, and what can’t be opened is left out', () => {
  expect(page([...companions(2), { nickname: '谁' }, 'x'])).toMatchObject({
    companions: [{ userId: '1' }, { userId: '2' }],
    page: 1,
    total: 2,
    hasMore: false,
    voiceRooms: [],
  })
  const { voiceRooms } = page({ rooms: [{ name: '无门' }, { id: 9, host: { avatar: 'a' } }] })
  expect(voiceRooms).toMatchObject([{ roomId: '9', coverUrl: 'a', roomType: 'audio11Seat' }])
  const avatars = { memberAvatarUrls: ['1', '2', ' ', '3', '4', '5'], avatars: ['6', '7'] }
  expect(SkillCompanionVoiceRoom.fromJson(avatars).memberAvatarUrls.join('')).toBe('1234')
})

const now = Date.UTC(2026, 0, 31, 12)
const ago = (minutes: number) => new Date(now - minutes * 60_000).toISOString()

test.each([
  [{ online: true, onlineText: 'OFFLINE' }, '在线'],
  [{ online: true, onlineText: '刚刚在线' }, '在线'],
  [{ online: true, onlineText: '接单中' }, '接单中'],
  [{ user: { isOnline: ' YES ' } }, '在线'],
  [{ online: 2, lastActiveAt: ago(5) }, '刚刚在线'],
  [{ lastActiveAt: ago(25) }, '25分钟前在线'],
  [{ lastActiveAt: ago(24 * 60) }, '24小时前在线'],
  [{ lastActiveAt: ago(-3) }, '刚刚在线'],
  [{ lastActiveAt: ago(2 * 24 * 60) }, ''],
  [{ onlineText: 'hidden' }, ''],
])('%j is shown as "%s"', (json, text) => {
  expect(read(json).displayOnlineText(now)).toBe(text)
})

test.each([
  [{ unitPrice: '30', unitName: '局' }, '30钻/局'],
  [{ skill: { priceDiamond: 12 } }, '12钻/小时'],
  [{ unitPrice: 0 }, '价格待定'],
  [{ unitPrice: 30, skill: { displayPrice: '面议' } }, '面议'],
])('%j costs "%s"', (json, text) => {
  expect(read(json).displayPriceText).toBe(text)
})

test('the badges: a level that is never missing, and three more at most', () => {
  const levels = [{ vipLevel: 20 }, { levelText: 3 }, { level: 'vip2' }, { level: '黄金' }, {}]
  expect(levels.map((json) => read(json).displayLevelBadgeText)).toEqual([
    'VIP15',
    'VIP3',
    'VIP2',
    'VIP0',
    'VIP0',
  ])
  const tags = { zodiac: '处女座', city: '杭州', tags: ['杭州', '有趣', '准时'] }
  expect(read(tags).displayTags).toEqual(['处女座', '杭州', '有趣'])
})

test('a recorded introduction stands in the place of a written one, which may lie anywhere', () => {
  const voices = [{ voiceDuration: 0, voiceUrl: 'a' }, { voiceDuration: 15 }, {}]
  expect(voices.map((json) => read(json).voiceDurationText)).toEqual(['语音', '15', ''])
  const words = [{ introduction: '你好' }, { skill: { introduction: { text: '你好' } } }]
  expect(words.map((json) => read(json).signature)).toEqual(['你好', '你好'])
})
