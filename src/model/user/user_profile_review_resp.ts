/*
 * Turns the back end's answer about profile reviews into records that tell whether a field's
 * change is waiting, let through or refused. The outer record splits the answer into five parts
 * and hands each to the item reader, with a content type to fall back on. One table reduces the
 * six statuses to outcomes, and the item getters ask that table instead of comparing statuses. The
 * outer getters then put the same question to the items.
 */
import { record } from '../../lib_base/util/record'
import { asMap, pick, readText, readTruth } from '../../lib_base/util/record_reader'
import { readUserProfileReviewStatus, UserProfileReviewStatus } from './user_enums'

/** What has become of a field's change. */
const outcomes: Readonly<Record<UserProfileReviewStatus, 'none' | 'pending' | 'passed' | 'refused'>> = {
  none: 'none',
  pending: 'pending',
  autoPassed: 'passed',
  autoRejected: 'refused',
  manualPassed: 'passed',
  manualRejected: 'refused',
}

interface ReviewItemFields {
  readonly contentType: string
  readonly status: UserProfileReviewStatus
  readonly pending: boolean
  readonly submittedAt: string
  readonly updatedAt: string
}

/** How the review of one profile field stands. */
export class UserProfileReviewItemResp extends record<ReviewItemFields>() {
  /**
   * The fallback for pending comes from the status just read: a pending status without a flag
   * gives true. A flag that can be read is stored as it is, even if it disagrees with the status.
   */
  static fromJson(value: unknown, contentType: string): UserProfileReviewItemResp {
    const json = asMap(value)
    const status = readUserProfileReviewStatus(json.status)
    return new UserProfileReviewItemResp({
      contentType: readText(pick(json, 'contentType', 'content_type'), contentType),
      status,
      pending: readTruth(json.pending, outcomes[status] === 'pending'),
      submittedAt: readText(pick(json, 'submittedAt', 'submitted_at')),
      updatedAt: readText(pick(json, 'updatedAt', 'updated_at')),
    })
  }

  /**
   * Either source is enough. A flag of true counts even beside manualPassed, so this and hasPassed
   * can both be true.
   */
  get isPending(): boolean {
    return this.pending || outcomes[this.status] === 'pending'
  }

  get hasPassed(): boolean {
    return outcomes[this.status] === 'passed'
  }

  get hasReviewData(): boolean {
    return (
      outcomes[this.status] !== 'none' ||
      this.pending ||
      this.submittedAt.trim() !== '' ||
      this.updatedAt.trim() !== ''
    )
  }

  /**
   * Writes the combined isPending, not the stored flag, so whoever reads the JSON needn't look at
   * the status as well.
   */
  toJson() {
    return {
      contentType: this.contentType,
      status: UserProfileReviewStatus[this.status] || null,
      pending: this.isPending,
      submittedAt: this.submittedAt,
      updatedAt: this.updatedAt,
    }
  }
}

interface ReviewFields {
  readonly nickname: UserProfileReviewItemResp
  readonly avatar: UserProfileReviewItemResp
  readonly photo: UserProfileReviewItemResp
  readonly introduction: UserProfileReviewItemResp
  readonly voiceSignature: UserProfileReviewItemResp
}

/** How the reviews of the profile's fields stand. */
export class UserProfileReviewResp extends record<ReviewFields>() {
  static fromJson(value: unknown): UserProfileReviewResp {
    const json = asMap(value)
    return new UserProfileReviewResp({
      nickname: UserProfileReviewItemResp.fromJson(json.nickname, 'NICKNAME'),
      avatar: UserProfileReviewItemResp.fromJson(json.avatar, 'AVATAR'),
      photo: UserProfileReviewItemResp.fromJson(json.photo, 'PHOTO'),
      introduction: UserProfileReviewItemResp.fromJson(json.introduction, 'INTRODUCTION'),
      voiceSignature: UserProfileReviewItemResp.fromJson(
        pick(json, 'voiceSignature', 'voice_signature'),
        'VOICE_SIGNATURE',
      ),
    })
  }

  get hasPending(): boolean {
    return itemsOf(this).some((item) => item.isPending)
  }

  get hasReviewData(): boolean {
    return itemsOf(this).some((item) => item.hasReviewData)
  }

  toJson() {
    return {
      nickname: this.nickname.toJson(),
      avatar: this.avatar.toJson(),
      photo: this.photo.toJson(),
      introduction: this.introduction.toJson(),
      voiceSignature: this.voiceSignature.toJson(),
      hasPending: this.hasPending,
    }
  }
}

/**
 * The outer getters see only what is listed here, so a new reviewed field has to be added, or its
 * pending review would go unnoticed.
 */
const itemsOf = (review: ReviewFields): readonly UserProfileReviewItemResp[] => [
  review.nickname,
  review.avatar,
  review.photo,
  review.introduction,
  review.voiceSignature,
]
