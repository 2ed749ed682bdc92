/**
 * Describes what support stores: the sender, pictures and time common to both kinds of message,
 * and what feedback and reports each add.
 */
export interface Sent {
  readonly id: string
  readonly userId: string
  readonly imageUrls: readonly string[]
  /** Epoch milliseconds. */
  readonly sentAt: number
}

export interface Feedback extends Sent {
  readonly content: string
}

export interface Report extends Sent {
  readonly targetType: string
  /** A post's id, or a user's. */
  readonly targetId: string
  readonly accusedUserId: string
  /** Where the user was. */
  readonly scene: string
  readonly reason: string
}

/**
 * The keys are the reasons a request may give; the values are what the desk shows for them.
 */
export const reportReasons: Readonly<Record<string, string>> = {
  FALSE_HARMFUL_INFO: '发送虚假有害信息骚扰用户',
  FALSE_PROFILE: '虚假个人资料',
  VIOLATION_ORDER: '利用违规手段下单或接单',
  COMPANION_NO_ACCEPT: '陪玩师不接单',
  PRIVATE_ORDER: '私单举报',
  OTHER_VIOLATION: '其他违规行为',
}
