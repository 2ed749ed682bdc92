import { by, child, from, jsonRecord } from '../../../lib_base/util/json_record'
import {
  type JsonMap,
  readMember,
  readRawText,
  readText,
  readTextList,
} from '../../../lib_base/util/record_reader'

const rawText = (...keys: readonly string[]) => by(readRawText, ...keys)

/** One version of a room's face to the public. */
export class LiveRoomProfileDraft extends jsonRecord({
  name: rawText('name', 'roomName'),
  coverUrl: rawText(),
  themeId: rawText(),
  themeName: rawText(),
  announcement: rawText(),
  categoryName: rawText('categoryName', 'roomCategoryName', 'roomCategory'),
}) {}

/** A background to choose for a room. */
export class LiveRoomThemeOption extends jsonRecord({
  id: rawText('id', 'themeId'),
  name: rawText('name', 'themeName'),
  coverUrl: rawText(),
  backgroundUrl: rawText(),
}) {}

const MyLiveRoomRunningStatus = { active: 'ACTIVE', closed: 'CLOSED' } as const
export type MyLiveRoomRunningStatus = keyof typeof MyLiveRoomRunningStatus

const MyLiveRoomReviewStatus = {
  pendingReview: 'PENDING_REVIEW',
  approved: 'APPROVED',
  rejected: 'REJECTED',
} as const
export type MyLiveRoomReviewStatus = keyof typeof MyLiveRoomReviewStatus

/** What the owner reads of the review, in a word and in a sentence; nothing once the room is let through. */
export const myLiveRoomReviews: Readonly<
  Record<MyLiveRoomReviewStatus, { readonly tag: string; readonly message: string }>
> = {
  pendingReview: { tag: '审核中', message: '语音房资料审核中' },
  approved: { tag: '', message: '' },
  rejected: { tag: '未通过', message: '语音房审核未通过，请修改后重新提交' },
}

/** The room that the signed-in user owns. */
export class MyLiveRoomInfo extends jsonRecord({
  id: rawText(),
  ownerUserId: rawText(),
  status: by(
    (value): MyLiveRoomRunningStatus => readMember(value, MyLiveRoomRunningStatus, 'closed'),
    'status',
  ),
  reviewStatus: by(
    (value): MyLiveRoomReviewStatus => readMember(value, MyLiveRoomReviewStatus, 'pendingReview'),
  ),
  publishedProfile: child(LiveRoomProfileDraft),
  pendingProfile: child(LiveRoomProfileDraft),
  rejectReason: rawText(),
  canEnter: by((value) => value === true),
  heatText: from(readHeat),
  memberAvatarUrls: by(readTextList),
}) {
  /** The public sees the published one; the owner sees what is under review. */
  get displayProfile(): LiveRoomProfileDraft | undefined {
    const { publishedProfile: published, pendingProfile: pending } = this
    return this.reviewStatus === 'approved' ? (published ?? pending) : (pending ?? published)
  }

  get displayName(): string {
    return this.displayProfile?.name ?? ''
  }

  get coverUrl(): string {
    return this.displayProfile?.coverUrl ?? ''
  }

  get resolvedHeatText(): string {
    return this.heatText.trim() || '0'
  }
}

function readHeat({ heatText, heat, heatValue }: JsonMap): string {
  const text = readText(heatText ?? heat)
  if (text !== '') return text
  const number = heatValue ?? 0
  if (typeof number !== 'number') throw new TypeError('heatValue is no number')
  const value = Math.trunc(number)
  return value < 1_000_000 ? String(value) : `${(value / 10_000).toFixed(1)}w`
}
