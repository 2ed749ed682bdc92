import {
  by,
  child,
  from,
  int,
  jsonRecord,
  member,
  records,
  text,
  truthBy,
  unlessBlank,
  whole,
} from '../../lib_base/util/json_record'
import {
  asMap,
  byText,
  firstText,
  type JsonMap,
  plainTruth,
  readMember,
  readRecords,
  readTruth,
} from '../../lib_base/util/record_reader'
import { readGender } from '../user/user_enums'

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

interface InviteOrderStatusMeaning {
  readonly text: string
  readonly color: string
  /** Whether companions can still answer it. Of a status that the app doesn't know nobody can say. */
  readonly phase: 'open' | 'closed' | 'unknown'
  /** The order's page offers to publish the same once more. */
  readonly canRepublish: boolean
}

/** What each status means: whatever depends on an invite order's status is read from here. */
export const inviteOrderStatuses: Readonly<Record<InviteOrderStatus, InviteOrderStatusMeaning>> = {
  published: { text: '抢单中', color: '#23c562', phase: 'open', canRepublish: false },
  selected: { text: '已选人', color: '#7acb32', phase: 'closed', canRepublish: false },
  canceled: { text: '已取消', color: '#ff6b6b', phase: 'closed', canRepublish: true },
  expired: { text: '已失效', color: '#ffa94d', phase: 'closed', canRepublish: true },
  completed: { text: '已完成', color: '#33a5ff', phase: 'closed', canRepublish: true },
  unknown: { text: '未知', color: '#939da9', phase: 'unknown', canRepublish: false },
}

export const InviteBidStatus = {
  pending: 'PENDING',
  selected: 'SELECTED',
  rejected: 'REJECTED',
  canceled: 'CANCELED',
  unknown: 'UNKNOWN',
} as const
export type InviteBidStatus = keyof typeof InviteBidStatus

/** What each status of a bid means. Of one that the app doesn't know nobody can say that it is decided. */
export const inviteBidStatuses: Readonly<
  Record<InviteBidStatus, { readonly text: string; readonly isDecided: boolean }>
> = {
  pending: { text: '待处理', isDecided: false },
  selected: { text: '已选中', isDecided: true },
  rejected: { text: '未选中', isDecided: true },
  canceled: { text: '已取消', isDecided: true },
  unknown: { text: '未知', isDecided: false },
}

/** With one tap, in writing, or spoken. */
export const InviteBidType = { quick: 'QUICK', text: 'TEXT', voice: 'VOICE' } as const
export type InviteBidType = keyof typeof InviteBidType

export const InviteOrderDetailViewerRole = {
  owner: 'OWNER',
  companion: 'COMPANION',
  unknown: 'UNKNOWN',
} as const
export type InviteOrderDetailViewerRole = keyof typeof InviteOrderDetailViewerRole

/** Which companions the publisher wants. */
export const InviteGenderRequirement = { unlimited: 'UNLIMITED', male: 'MALE', female: 'FEMALE' } as const
export type InviteGenderRequirement = keyof typeof InviteGenderRequirement

/** The level of a skill that has the prices. */
export const InvitePricingScope = { levelTwo: 'LEVEL_TWO' } as const
export type InvitePricingScope = keyof typeof InvitePricingScope

/** Why a publisher withdraws an order, in the order in which the reasons are offered. */
export const InviteOrderCancelReason = {
  tryOut: 'TRY_OUT',
  tooFewBids: 'TOO_FEW_BIDS',
  noSatisfyingCompanion: 'NO_SATISFYING_COMPANION',
  wrongOrderContent: 'WRONG_ORDER_CONTENT',
  other: 'OTHER',
} as const
export type InviteOrderCancelReason = keyof typeof InviteOrderCancelReason

const isTrue = byText(plainTruth)

/** What somebody is looking for, as cards and lists show it. */
export class InviteOrderSummaryResp extends jsonRecord({
  id: text('id', 'inviteOrderId', 'orderId'),
  orderNo: text(),
  status: member(InviteOrderStatus, 'unknown', 'status', 'orderStatus', 'state'),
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
  pricingScope: member(InvitePricingScope, 'levelTwo'),
  priceText: text(),
  quantity: int().or(1),
  genderRequirement: member(InviteGenderRequirement, 'unlimited'),
  remark: text(),
  /** When bids and choice end, in the back end's own words. */
  expireAt: text(),
  bidCount: int(),
  /** The signed-in user has published it. */
  isMine: truthBy(isTrue),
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
    return firstText(this.skillDisplayName, this.skillName)
  }

  /** Companions can still answer it. */
  get isOpen(): boolean {
    return inviteOrderStatuses[this.status].phase === 'open'
  }
}

/** A companion who offers to do it. */
export class InviteOrderBidResp extends jsonRecord({
  id: text(),
  companionUserId: text(),
  nickname: text(),
  avatarUrl: text(),
  gender: by(readGender),
  bidType: member(InviteBidType, 'quick'),
  message: text(),
  voiceUrl: text().optional,
  voiceDurationSeconds: whole().optional,
  status: member(InviteBidStatus, 'unknown'),
  priceText: text(),
}) {}

/** All there is to know of an order, for whoever looks at it. */
export class InviteOrderDetailResp extends jsonRecord({
  summary: from(({ summary }) => InviteOrderSummaryResp.fromJson(summary)),
  priceOptionId: text(),
  /** What is frozen for it. */
  totalDiamondAmount: int(),
  /** The time left to choose a companion, counted from the reply. */
  remainingSeconds: int(),
  bids: from(({ bids, bidPage }) =>
    readRecords(bids ?? asMap(bidPage).list, (bid) => InviteOrderBidResp.fromJson(bid)),
  ),
  /** Where the back end doesn't say it, `isMine` decides. */
  viewerRole: from(roleOf),
  canBid: truthBy(isTrue),
  bidBlockReason: text(),
  serviceOrderId: text('serviceOrderId', 'linkedServiceOrderId'),
  myBid: child(InviteOrderBidResp),
}) {
  get normalizedServiceOrderId(): string {
    return firstText(this.serviceOrderId, this.summary.serviceOrderId)
  }

  get hasLinkedServiceOrder(): boolean {
    return this.normalizedServiceOrderId !== ''
  }
}

function roleOf({ viewerRole, summary }: JsonMap): InviteOrderDetailViewerRole {
  const role = readMember(viewerRole, InviteOrderDetailViewerRole, 'unknown')
  if (role !== 'unknown') return role
  return readTruth(asMap(summary).isMine, false, isTrue) ? 'owner' : 'companion'
}

/** An open order as companions find it. */
export class InviteOrderHallItemResp extends jsonRecord({
  summary: from(({ summary }) => InviteOrderSummaryResp.fromJson(summary)),
  hasMyBid: truthBy(isTrue),
  canBid: truthBy(isTrue),
  remainingSeconds: int(),
}) {}

export class InviteOrderHallResp extends jsonRecord({
  items: records(InviteOrderHallItemResp, 'items', 'list'),
  hasMore: truthBy(isTrue),
  nextCursor: text('nextCursor', 'cursor').optional,
}) {}

export class InviteOrderListResp extends jsonRecord({
  items: records(InviteOrderSummaryResp, 'items', 'list', 'records', 'rows'),
}) {}

export interface InviteOrderBidCreateReq {
  readonly bidType: InviteBidType
  readonly message?: string
  readonly voiceUrl?: string
  readonly voiceDurationSeconds?: number
}

export const InviteOrderBidCreateReq = {
  toJson: ({ bidType, message, voiceUrl, voiceDurationSeconds }: InviteOrderBidCreateReq): JsonMap => ({
    bidType: InviteBidType[bidType],
    ...unlessBlank({ message, voiceUrl }),
    ...(voiceDurationSeconds !== undefined && { voiceDurationSeconds }),
  }),
}
