import type { InviteGenderRequirement, InviteOrderSummaryResp } from './invite_order_models'

/** How an invite order puts things into words. */

export const inviteRemarkText = ({ remark }: InviteOrderSummaryResp): string =>
  remark === '' ? '未填写备注' : `备注：${remark}`

/** "2026-01-31T20:05:09.000" is "2026-01-31 20:05:09"; other texts stay. */
export const formatInviteDateTime = (text: string): string =>
  text.includes('T') ? (text.replace('T', ' ').split('.')[0] ?? '') : text

export const inviteSkillTitle = ({ skillName }: InviteOrderSummaryResp): string => skillName || '约单技能'

export const inviteServiceText = ({ levelOneName, levelTwoName }: InviteOrderSummaryResp): string =>
  levelOneName || levelTwoName || '默认服务'

export const invitePriceText = ({ priceText, quantity }: InviteOrderSummaryResp): string =>
  `${priceText || '0钻'} x ${quantity}`

const genders: Readonly<Record<InviteGenderRequirement, string>> = {
  unlimited: '不限',
  male: '男生',
  female: '女生',
}
export const inviteGenderText = ({ genderRequirement }: InviteOrderSummaryResp): string =>
  `性别${genders[genderRequirement]}`

/** "02 : 05"; minutes go on beyond an hour. */
export const inviteCountdownText = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(' : ')
