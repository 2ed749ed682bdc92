/*
 * Builds the texts shown for an invite order from its parsed summary, and formats its times.
 * Missing text arrives here as an empty string, which is why the fallbacks use || and not ??. The
 * functions keep no state and can be called in any order.
 */
import { clockText } from '../../lib_base/util/date_time'
import type {
  InviteGenderRequirement,
  InviteOrderCancelReason,
  InviteOrderSummaryResp,
} from './invite_order_models'

/** How an invite order puts things into words. */

export const inviteRemarkText = ({ remark }: InviteOrderSummaryResp): string =>
  `备注：${remark || '未填写备注'}`

/** "2026-01-31T20:05:09.000" is "2026-01-31 20:05:09"; other texts stay. */
export const formatInviteDateTime = (text: string): string =>
  text.includes('T') ? (text.replace('T', ' ').split('.')[0] ?? '') : text

export const inviteSkillTitle = ({ skillName }: InviteOrderSummaryResp): string => skillName || '约单技能'

/**
 * Level one wins where both names are there.
 */
export const inviteServiceText = ({ levelOneName, levelTwoName }: InviteOrderSummaryResp): string =>
  levelOneName || levelTwoName || '默认服务'

/**
 * The price is for one unit and isn't multiplied: "30钻" with quantity 3 gives "30钻 x 3".
 */
export const invitePriceText = ({ priceText, quantity }: InviteOrderSummaryResp): string =>
  `${priceText || '0钻'} x ${quantity}`

export const inviteGenderLabels: Readonly<Record<InviteGenderRequirement, string>> = {
  unlimited: '不限',
  male: '男生',
  female: '女生',
}
export const inviteGenderText = ({ genderRequirement }: InviteOrderSummaryResp): string =>
  `性别${inviteGenderLabels[genderRequirement]}`

/**
 * The Record type demands a label for each reason, so a new reason doesn't compile without one.
 */
export const inviteCancelReasonLabels: Readonly<Record<InviteOrderCancelReason, string>> = {
  tryOut: '尝试性操作',
  tooFewBids: '抢单的陪玩师太少',
  noSatisfyingCompanion: '找不到满意的陪玩师',
  wrongOrderContent: '约单内容填写错误',
  other: '其它原因',
}

export const formatInviteCountdownClock = clockText

/** "05 : 07", for cards. */
export const inviteCountdownText = (seconds: number): string => clockText(seconds).replace(':', ' : ')
