import { by, int, jsonRecord, member, records, text, truthBy } from '../../lib_base/util/json_record'
import { byText, plainTruth, readMember } from '../../lib_base/util/record_reader'

/** Open for bids, a companion chosen, withdrawn, timed out without a choice, finished. */
export const InviteOrderStatus = {
  published: 'PUBLISHED',
  selected: 'SELECTED',
  canceled: 'CANCELED',
  expired: 'EXPIRED',
  completed: 'COMPLETED',
  unknown: 'UNKNOWN',
} as const
export type InviteOrderStatus = keyof typeof InviteOrderStatus
const readInviteOrderStatus = (value: unknown): InviteOrderStatus =>
  readMember(value, InviteOrderStatus, 'unknown')

/** Which companions the publisher wants. */
export const InviteGenderRequirement = { unlimited: 'UNLIMITED', male: 'MALE', female: 'FEMALE' } as const
export type InviteGenderRequirement = keyof typeof InviteGenderRequirement

/** What somebody is looking for, as cards and lists show it. */
export class InviteOrderSummaryResp extends jsonRecord({
  id: text('id', 'inviteOrderId', 'orderId'),
  orderNo: text(),
  status: by(readInviteOrderStatus, 'status', 'orderStatus', 'state'),
  skillId: text(),
  skillName: text(),
  skillDisplayName: text(),
  skillTagLabel: text().optional,
  skillCategoryName: text(),
  skillIconUrl: text(),
  levelOneLabel: text(),
  levelTwoLabel: text(),
  levelOneId: text().optional,
  levelOneName: text(),
  levelTwoId: text().optional,
  levelTwoName: text(),
  priceText: text(),
  quantity: int().or(1),
  genderRequirement: member(InviteGenderRequirement, 'unlimited'),
  remark: text(),
  /** When bids and choice end, in the back end's own words. */
  expireAt: text(),
  bidCount: int(),
  /** The signed-in user has published it. */
  isMine: truthBy(byText(plainTruth)),
  requesterUserId: text('requesterUserId', 'requester_user_id', 'publisherUserId', 'buyerUserId', 'userId'),
  requesterAvatarUrl: text('requesterAvatarUrl', 'publisherAvatarUrl', 'buyerAvatarUrl', 'avatarUrl'),
  requesterVipLevel: int(
    'requesterVipLevel',
    'publisherVipLevel',
    'buyerVipLevel',
    'userVipLevel',
    'vipLevel',
  ),
  /** What came of it once a companion was chosen. */
  serviceOrderId: text('serviceOrderId', 'linkedServiceOrderId'),
}) {
  get displayName(): string {
    return this.skillDisplayName || this.skillName
  }
}

export class InviteOrderListResp extends jsonRecord({
  items: records(InviteOrderSummaryResp, 'items', 'list', 'records', 'rows'),
}) {}
