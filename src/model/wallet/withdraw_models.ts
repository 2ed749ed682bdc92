/*
 * Reads the withdrawal page's data and writes the request that adds an account to withdraw to.
 * Each table of constants pairs the app's own names with the back end's words: readMember turns a
 * word into a name on the way in, and toJson looks the word up again on the way out. The page
 * response owns the list of accounts and can suggest one or find one by id, and an account's
 * status decides whether it counts as active.
 */
import { by, from, jsonRecord, records, text, truthBy } from '../../lib_base/util/json_record'
import { asList, byText, isMap, plainTruth, readMember } from '../../lib_base/util/record_reader'

/**
 * The type of the same name is the union of the keys, so code compares with 'alipay', while
 * 'ALIPAY' appears only in JSON. The labels below are a Record over that type, so a new account
 * type does not compile until it has a label.
 */
export const WithdrawAccountType = { alipay: 'ALIPAY', bank: 'BANK', wechat: 'WECHAT' } as const
export type WithdrawAccountType = keyof typeof WithdrawAccountType
export const withdrawAccountLabels: Readonly<Record<WithdrawAccountType, string>> = {
  alipay: '支付宝',
  bank: '银行卡',
  wechat: '微信',
}

/** Only an active account can be used. */
export const WithdrawAccountStatus = {
  pending: 'PENDING',
  active: 'ACTIVE',
  failed: 'FAILED',
  deleted: 'DELETED',
} as const
export type WithdrawAccountStatus = keyof typeof WithdrawAccountStatus

/** What the back end offers to do about an account. */
export const WithdrawAccountActionType = {
  none: 'NONE',
  continueSign: 'CONTINUE_SIGN',
  verifyStatus: 'VERIFY_STATUS',
  delete: 'DELETE',
} as const
export type WithdrawAccountActionType = keyof typeof WithdrawAccountActionType

const flag = byText(plainTruth)
const byName = { byName: true } as const

/**
 * The withdrawal records read their account type through this function too, so a change of the
 * fallback shows in both places.
 */
export const readWithdrawAccountType = (value: unknown): WithdrawAccountType =>
  readMember(value, WithdrawAccountType, 'alipay', byName)

export class WithdrawAccountItem extends jsonRecord({
  id: text(),
  type: by(readWithdrawAccountType),
  realName: text().optional,
  accountNo: text(),
  isDefault: truthBy(flag),
  status: by((value) => readMember(value, WithdrawAccountStatus, 'pending', byName)),
  failReason: text().optional,
  /** Where the user signs the account's agreement. */
  signUrl: text().optional,
  statusText: text().optional,
  buttonText: text().optional,
  actionType: by((value) => readMember(value, WithdrawAccountActionType, 'none', byName)),
}) {
  get isActive(): boolean {
    return this.status === 'active'
  }

  get resolvedStatusText(): string {
    const own = { pending: '审核中', active: '可用于提现', deleted: '已删除', failed: '账户不可用' }
    // The back end's own wording wins, then the reason if the account failed, then the fixed word
    // for the status. A failReason on an account with another status is not shown. The ?? operator
    // passes over only null and undefined, not an empty string.
    return this.statusText ?? (this.status === 'failed' ? this.failReason : undefined) ?? own[this.status]
  }
}

/** What the back end knows already of who the user is. */
export class WithdrawIdentitySnapshot extends jsonRecord({
  realName: text().optional,
  mobile: text().optional,
  idCard: text().optional,
}) {}

/** Amounts are yuan, worded by the back end. */
export class WithdrawPageResp extends jsonRecord({
  availableIncomeAmount: text().or('0'),
  minWithdrawalAmount: text().or('0'),
  /** Without one there is no monthly limit. */
  remainingMonthlyWithdrawalAmount: text().optional,
  hasWithdrawToday: truthBy(flag),
  needIdentityMaterialForNewAccount: truthBy(flag).or(true),
  canAddWithdrawAccount: truthBy(flag).or(true),
  addWithdrawAccountDisabledReason: text().optional,
  identitySnapshot: from(({ identitySnapshot: json }) =>
    isMap(json) ? WithdrawIdentitySnapshot.fromJson(json) : undefined,
  ),
  supportedAccountTypes: from(({ supportedAccountTypes }): readonly WithdrawAccountType[] => {
    // Entries are converted before they enter the Set, so two that read as the same type count
    // once, and the order of first appearance is kept. An empty list gives alipay and bank, so
    // wechat is on offer only when the list leads to it.
    const types = new Set(asList(supportedAccountTypes).map(readWithdrawAccountType))
    return types.size > 0 ? [...types] : ['alipay', 'bank']
  }),
  withdrawAccounts: records(WithdrawAccountItem),
  withdrawNotice: text(),
}) {
  get defaultAccountId(): string | undefined {
    const active = this.withdrawAccounts.filter(({ isActive }) => isActive)
    // The active default comes first, then the first active account, then simply the first one.
    // With a pending default and an active second account the second is chosen; with no active
    // account the id belongs to one that cannot be used yet, so a caller must still look at
    // isActive. It is undefined only when the list is empty.
    return (active.find(({ isDefault }) => isDefault) ?? active[0] ?? this.withdrawAccounts[0])?.id
  }

  findAccount(id: string | undefined): WithdrawAccountItem | undefined {
    // A blank id counts as no id, so it cannot match an account whose own id is empty. Only the
    // wanted id is trimmed; the account's id is compared as it stands.
    const wanted = id?.trim()
    return wanted ? this.withdrawAccounts.find((account) => account.id === wanted) : undefined
  }
}

export interface AddWithdrawAccountReq {
  readonly type: WithdrawAccountType
  readonly realName: string
  /** Of a WeChat account: the code of its authorisation. */
  readonly accountNo: string
  readonly bankName?: string
  readonly mobile: string
  readonly isDefault: boolean
  readonly idCard: string
  /** Base64. */
  readonly idCardFrontPic?: string
  readonly idCardBackPic?: string
  readonly appId: string
}

/**
 * Shares its name with the interface, so one import brings both the shape and its writer. Text is
 * trimmed, and bankName, mobile and idCard become null when nothing is left: a mobile of "  " goes
 * out as null. The fields realName and accountNo stay strings even when empty. Pictures are passed
 * on unchanged and are null only when absent.
 */
export const AddWithdrawAccountReq = {
  toJson: (account: AddWithdrawAccountReq) => ({
    type: WithdrawAccountType[account.type],
    realName: account.realName.trim(),
    accountNo: account.accountNo.trim(),
    bankName: account.bankName?.trim() || null,
    branchName: null,
    mobile: account.mobile.trim() || null,
    isDefault: account.isDefault,
    idCard: account.idCard.trim() || null,
    idCardFrontPic: account.idCardFrontPic ?? null,
    idCardBackPic: account.idCardBackPic ?? null,
    appId: account.appId,
  }),
}

export class AddWithdrawAccountResp extends jsonRecord({
  accountId: text(),
  needSign: truthBy(flag),
  signUrl: text().optional,
  message: text().optional,
}) {}
