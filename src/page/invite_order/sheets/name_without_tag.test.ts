import { expect, test } from 'vitest'
import { nameWithoutTag } from './name_without_tag'

test.each([
  ['象棋 (线上)', '线上', '', '象棋'],
  ['象棋【手游】', '线上', '手游', '象棋'],
  ['象棋（手游）', '线上', '', '象棋（手游）'],
  ['(线上)', '线上', '', '(线上)'],
  ['手游象棋', '手游', '手游', '手游象棋'],
])('%s beside "%s" and "%s" is %s', (displayName, skillCategoryName, skillTagLabel, name) => {
  expect(nameWithoutTag({ displayName, skillCategoryName, skillTagLabel })).toBe(name)
})
