import { expect, test } from 'vitest'
import { FollowRelationItem, FollowRelationPageResp } from './follow_relation_models'
import { formatVisitRecordRelativeTime, VisitRecordItem } from './visit_record_models'

const noon = new Date(2026, 0, 31, 12).getTime()

test.each([
  [{ id: 4, user: { userId: 7, nickname: ' 安 ' }, userId: 8 }, '4', '安', '--'],
  [{ userId: 8, user: { userId: null }, followedAt: noon }, '8', '8', '2026-01-31 12:00'],
  [{ nickname: '安', followedAt: '2026-01-31T12:00:00' }, `安_${noon}`, '安', '2026-01-31 12:00'],
  [null, '_0', '未知用户', '--'],
])('%j is somebody’s record', (json, id, name, time) => {
  const item = FollowRelationItem.fromJson(json)
  expect([item.id, item.user.displayName, item.followedAtText]).toEqual([id, name, time])
})

test('a follower can be followed unless the back end says no', () => {
  const read = (json: object) => {
    const { following, canFollow } = FollowRelationItem.fromJson(json)
    return [following, canFollow]
  }
  expect([{}, { following: '1', canFollow: 0 }, { following: 'x', canFollow: 'x' }].map(read)).toEqual([
    [false, true],
    [true, false],
    [false, true],
  ])
})

test.each([
  [{ records: [{}, {}] }, 2, true],
  [{ records: [{}], total: 45, page: 2 }, 45, false],
  [{ records: [{}], total: 45, page: 3 }, 45, true],
  [{ records: [{}], total: 45, noMore: '1' }, 45, true],
  [{ records: [{}], total: 1, noMore: null }, 1, false],
  ['none', 0, true],
])('%j tells how many there are, and whether more come', (json, total, noMore) => {
  expect(FollowRelationPageResp.fromJson(json)).toMatchObject({ total, noMore })
})

test.each([
  [-5, '刚刚'],
  [59 / 60, '刚刚'],
  [61, '1小时前'],
  [59, '59分钟前'],
  [36 * 60, '昨天'],
  [48 * 60, '2天前'],
  [30 * 24 * 60, '1个月前'],
  [364 * 24 * 60, '12个月前'],
  [400 * 24 * 60, '1年前'],
])('a visit %d minutes ago was %s', (minutes, text) => {
  expect(formatVisitRecordRelativeTime(noon - minutes * 60_000, noon)).toBe(text)
})

test('a visit without an id is known by who came and when', () => {
  const visit = { user: { userId: '7' }, visitTime: '2026-01-31 12:00' }
  expect(VisitRecordItem.fromJson(visit).id).toBe(`7_${noon}`)
})
