import { type Account, Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'

/** What can be reviewed, as the user calls it, and where the account keeps it. */
export const reviewedParts = {
  nickname: { label: '昵称', key: 'nickname' },
  avatar: { label: '头像', key: 'avatar' },
  photo: { label: '相册', key: 'photos' },
  introduction: { label: '个人简介', key: 'introduction' },
  voiceSignature: { label: '语音介绍', key: 'voiceSignatureUrl' },
} as const
export type ReviewedPart = keyof typeof reviewedParts

const parts = Object.keys(reviewedParts) as readonly ReviewedPart[]

export interface ProfileReview {
  readonly userId: string
  readonly part: ReviewedPart
  readonly status: 'PENDING' | 'MANUAL_PASSED' | 'MANUAL_REJECTED'
  readonly value: string | readonly string[]
  readonly submittedAt: string
  readonly updatedAt: string
}

type ProfileChanges = Partial<
  Pick<Account, 'nickname' | 'avatar' | 'photos' | 'introduction' | 'voiceSignatureUrl'>
>

/** What users want others to see of them, where somebody looks at it first. Until then the old is shown. */
export class ProfileReviews {
  /** Which parts are looked at. None at first, so that a change shows at once. */
  readonly rules
  /** The last one of each part and user. */
  readonly #reviews: Table<ProfileReview>
  readonly #sandbox: Sandbox
  readonly #accounts: Accounts

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#accounts = sandbox.service(Accounts)
    this.#reviews = sandbox.world.table('profile_reviews')
    this.rules = sandbox.world.value('profile_review_rules', () => ({
      nickname: false,
      avatar: false,
      photo: false,
      introduction: false,
      voiceSignature: false,
    }))
    this.#accounts.describe((userId) => ({ profileReview: this.#describe(userId) }))
  }

  pending(): readonly ProfileReview[] {
    return this.#reviews.all().filter(({ status }) => status === 'PENDING')
  }

  /** Stores what needs no review, and keeps the rest until somebody has looked at it. */
  propose(userId: string, wanted: Required<ProfileChanges>): void {
    const changes: Record<string, unknown> = {}
    for (const part of parts) {
      const { label, key } = reviewedParts[part]
      const value = wanted[key]
      if (String(value) === String(this.#accounts.find(userId)?.[key])) continue
      if (this.#find(userId, part)?.status === 'PENDING') {
        throw new ApiError(400, `${label}正在审核中，请等待审核结果`)
      }
      if (this.rules.value[part]) this.#submit(userId, part, value)
      else changes[key] = value
    }
    this.#accounts.update(userId, changes)
  }

  decide(userId: string, part: ReviewedPart, isAccepted: boolean): void {
    const review = this.#find(userId, part)
    if (review?.status !== 'PENDING') throw new ApiError(404, '没有等待审核的内容')
    const { label, key } = reviewedParts[part]
    if (isAccepted) this.#accounts.update(userId, { [key]: review.value })
    const status = isAccepted ? 'MANUAL_PASSED' : 'MANUAL_REJECTED'
    this.#reviews.set(idOf(userId, part), { ...review, status, updatedAt: this.#now() })
    const news = isAccepted
      ? { content: `你的${label}已通过审核。` }
      : {
          content: `你的${label}未通过审核，请修改后重新提交。`,
          button: { text: '去修改', path: '/auth/profile-edit' },
        }
    this.#sandbox.service(ImService).sendNotice(userId, news)
  }

  #submit(userId: string, part: ReviewedPart, value: ProfileReview['value']): void {
    const now = this.#now()
    const review = { userId, part, value, status: 'PENDING', submittedAt: now, updatedAt: now } as const
    this.#reviews.set(idOf(userId, part), review)
  }

  /** How the review of each part stands, for the user's own record. */
  #describe(userId: string): object {
    const found = parts.flatMap((part) => {
      const review = this.#find(userId, part)
      if (!review) return []
      const { status, submittedAt, updatedAt } = review
      return [[part, { status, pending: status === 'PENDING', submittedAt, updatedAt }] as const]
    })
    return Object.fromEntries(found)
  }

  #find = (userId: string, part: ReviewedPart) => this.#reviews.get(idOf(userId, part))
  #now = () => localTime(this.#sandbox.now())
}

const idOf = (userId: string, part: ReviewedPart) => `${userId}:${part}`
