import { type UserFields, UserResp } from './user_resp'

/** Whose value a field takes: the answer's, the answer's when it says something there, or the current user's. */
type From = 'answer' | 'answerIfGiven' | 'current'

type MergeRule = Partial<Record<keyof UserFields, From>> & {
  /** For the fields that the rule doesn't name. */
  readonly others: From
}

/** What every edit of the profile treats alike. */
const profileEdit: MergeRule = {
  others: 'current',
  nickname: 'answerIfGiven',
  avatar: 'answerIfGiven',
  mobile: 'answerIfGiven',
  loginType: 'answerIfGiven',
  newUser: 'answer',
  needCompleteProfile: 'answer',
  roles: 'answerIfGiven',
  currentIdentity: 'answerIfGiven',
  banInfo: 'answerIfGiven',
  gender: 'answerIfGiven',
  birthDate: 'answerIfGiven',
  introduction: 'answerIfGiven',
  photos: 'answerIfGiven',
  city: 'answerIfGiven',
  createTime: 'answerIfGiven',
  interestSkillIds: 'answerIfGiven',
  wechatUnionId: 'answerIfGiven',
  qqOpenId: 'answerIfGiven',
  douyinOpenId: 'answerIfGiven',
  profileReview: 'answerIfGiven',
  source: 'answerIfGiven',
  expireAt: 'answerIfGiven',
}

/** One row for each kind of request whose answer carries the user's record. */
const rules = {
  /** The account's own requests: the whole record is new. */
  account: { others: 'answer' },
  /** The mine tab and the real-name page, which look up the user again, and the change of identity. */
  refresh: {
    ...profileEdit,
    diamonds: 'answer',
    roles: 'answer',
    voiceSignatureUrl: 'answerIfGiven',
    youthModePassword: 'answerIfGiven',
    realNameStatus: 'answer',
    companionSummary: 'answer',
  },
  commonSkills: {
    others: 'answer',
    currentIdentity: 'answerIfGiven',
    companionSummary: 'answerIfGiven',
    source: 'answerIfGiven',
    expireAt: 'answerIfGiven',
  },
  companionOnboarding: {
    ...profileEdit,
    voiceSignatureUrl: 'answerIfGiven',
    youthModePassword: 'answerIfGiven',
    realNameStatus: 'answer',
    companionSummary: 'answerIfGiven',
  },
  profileSetup: { ...profileEdit, interestSkillIds: 'answer' },
  profileEdit: {
    ...profileEdit,
    nickname: 'answer',
    avatar: 'answer',
    birthDate: 'answer',
    introduction: 'answer',
    photos: 'answer',
    voiceSignatureUrl: 'answer',
    youthModePassword: 'answerIfGiven',
  },
} satisfies Record<string, MergeRule>

export type UserMergeCaller = keyof typeof rules

/** The current user with what the answer to a request of this kind says. */
export function mergeUser(current: UserResp, answer: UserResp, caller: UserMergeCaller): UserResp {
  const rule: MergeRule = {
    ...rules[caller],
    token: 'answerIfGiven',
    imToken: 'answerIfGiven',
    userId: 'answerIfGiven',
  }
  const takes = (field: keyof UserFields): boolean => {
    const from = rule[field] ?? rule.others
    return from === 'answer' || (from === 'answerIfGiven' && isGiven(answer, field))
  }
  const fields = (Object.keys({ ...current, ...answer }) as (keyof UserFields)[]).map((field) => {
    // The flag tells whether the identity was said, so the two go together.
    const decides = field === 'hasCurrentIdentityField' ? 'currentIdentity' : field
    return [field, (takes(decides) ? answer : current)[field]]
  })
  return new UserResp(Object.fromEntries(fields))
}

/** The fields that are reviewed before others see them, with the name that each has in the review. */
const reviewed = {
  introduction: 'introduction',
  photos: 'photo',
  voiceSignatureUrl: 'voiceSignature',
} as const

/** Once the review of a field has passed, even an empty value counts: the user has removed what was there. */
function isLetThrough({ profileReview }: UserResp, field: keyof UserFields): boolean {
  return field in reviewed && profileReview[reviewed[field as keyof typeof reviewed]].hasPassed
}

function isGiven(answer: UserResp, field: keyof UserFields): boolean {
  if (isLetThrough(answer, field)) return true
  const value = answer[field]
  switch (field) {
    case 'loginType':
      return value !== 'anonymous'
    case 'gender':
      return value !== 'unknown'
    case 'source':
      return value !== 'local:unknown'
    case 'currentIdentity':
      return answer.hasCurrentIdentityField
    case 'profileReview':
      return answer.profileReview.hasReviewData
  }
  if (typeof value === 'string') return value.trim() !== ''
  if (Array.isArray(value)) return value.length > 0
  return value instanceof Set ? value.size > 0 : value !== undefined
}
