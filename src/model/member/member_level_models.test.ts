/*
 * Checks how levels are grouped and labelled, and how points are written.
 */
import { expect, test } from 'vitest'
import { formatPoints, MemberLevelPageResp } from './member_level_models'

test('levels stand together with neighbours of their kind, under any of their names', () => {
  // The index becomes the level, so the names fall back to VIP0 up to VIP3.
  const levels = ['A', 'A', 'B', 'A'].map((member_type, vipLevel) => ({ member_type, vipLevel }))
  const page = MemberLevelPageResp.fromJson({ levels, current_member_type: 'A', currentLevelName: 'VIP3' })
  expect(page.groupedLevels.map(({ memberType, items }) => [memberType, items.length])).toEqual([
    ['A', 2],
    ['B', 1],
    ['A', 1],
  ])
  expect([page.progressLabels, page.currentNumber]).toEqual([['VIP0', 'VIP1', 'VIP3'], '3'])
  // Without a current member type no level matches, so the labels come from the first six levels,
  // here four.
  expect(MemberLevelPageResp.fromJson({ levels }).progressLabels).toHaveLength(4)
})

test('points are easy to read', () => {
  expect([-5, 999, 1000, 1_234_567].map(formatPoints)).toEqual(['0', '999', '1,000', '1,234,567'])
})
