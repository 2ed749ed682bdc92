/*
 * Checks the wording of invite orders, first on orders parsed from JSON with and without content,
 * then on bare seconds and time texts.
 */
import { expect, test } from 'vitest'
import { InviteOrderSummaryResp } from './invite_order_models'
import {
  formatInviteCountdownClock,
  formatInviteDateTime,
  inviteCountdownText,
  inviteGenderText,
  invitePriceText,
  inviteRemarkText,
  inviteServiceText,
  inviteSkillTitle,
} from './invite_order_texts'

test('an order that says little still has all its words', () => {
  const texts = (json: object) => {
    // Parsing fills the gaps first, so the wording functions see empty strings, not undefined.
    const order = InviteOrderSummaryResp.fromJson(json)
    const read = [inviteSkillTitle, inviteServiceText, invitePriceText, inviteGenderText, inviteRemarkText]
    return read.map((textOf) => textOf(order))
  }
  expect(texts({ quantity: 3 })).toEqual(['约单技能', '默认服务', '0钻 x 3', '性别不限', '备注：未填写备注'])
  expect(
    texts({
      skillName: '云峡争锋',
      levelTwoName: '宗师',
      priceText: '30钻',
      genderRequirement: 'male',
      remark: ' 快 ',
    }),
  ).toEqual(['云峡争锋', '宗师', '30钻 x 1', '性别男生', '备注：快'])
})

test('times and countdowns', () => {
  // Minutes don't roll over into hours: 7200 seconds read "120 : 00".
  expect([125, 3600, 7200, 0].map(inviteCountdownText)).toEqual(['02 : 05', '60 : 00', '120 : 00', '00 : 00'])
  // Negative time is shown as zero.
  expect([307, 6000, -5].map(formatInviteCountdownClock)).toEqual(['05:07', '100:00', '00:00'])
  expect(['2026-01-31T20:05:09.123', '明天', ''].map(formatInviteDateTime)).toEqual([
    '2026-01-31 20:05:09',
    '明天',
    '',
  ])
})
