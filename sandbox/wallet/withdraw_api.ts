/*
 * Answers the app's requests about withdrawing income: what can be withdrawn, the request itself,
 * past records, and the accounts that receive the money. The handlers keep no state; they read the
 * call, pass it to Income, WithdrawAccounts or Withdrawals, and shape what comes back for the
 * client. Amounts are kept in fen and leave here as yuan text. The rules about limits and statuses
 * live in the services, which throw when a request breaks them.
 */
import { readText } from '../../src/lib_base/util/record_reader'
import type { UserCall } from '../core/api'
import { localTime } from '../core/local_time'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Income, yuanText } from './income'
import { accountTypes, type WithdrawAccount, WithdrawAccounts } from './withdraw_accounts'
import { isRefused, MIN_YUAN, type Withdrawal, Withdrawals } from './withdrawals'

const path = '/api/v1/wallet/withdraw'

/** Withdrawing income, and the accounts that it goes to. */
export function offerWithdrawing(sandbox: Sandbox): void {
  const { api } = sandbox
  const income = sandbox.service(Income)
  const accounts = sandbox.service(WithdrawAccounts)
  const withdrawals = sandbox.service(Withdrawals)

  // Ends in the sign token because the signing page finds the account by the last part of its
  // address.
  const signUrlOf = ({ signToken }: WithdrawAccount, origin: string) => `${origin}/withdraw-sign/${signToken}`
  const show = (account: WithdrawAccount, { origin }: UserCall) => {
    const { id, type, realName, accountNo, status, isSigned } = account
    // Only a PENDING account has something left to do, and isSigned decides what. Unsigned, it
    // gets the signing link and CONTINUE_SIGN; signed, it gets no link and VERIFY_STATUS, which
    // leads to the refresh call. Any other status gives NONE and null texts.
    const isWaiting = status === 'PENDING'
    return {
      ...{ id, type, realName, accountNo, status },
      isDefault: accounts.isDefault(account),
      statusText: isWaiting ? (isSigned ? '签约结果确认中' : '待签约') : null,
      signUrl: isWaiting && !isSigned ? signUrlOf(account, origin) : null,
      buttonText: isWaiting ? (isSigned ? '刷新状态' : '去签约') : null,
      actionType: isWaiting ? (isSigned ? 'VERIFY_STATUS' : 'CONTINUE_SIGN') : 'NONE',
    }
  }

  api.user('GET', `${path}/info`, (call) => {
    const { userId } = call
    const identity = accounts.identityOf(userId)
    const canAdd = accounts.hasRoom(userId)
    // The notice takes the minimum from MIN_YUAN, but its 5000 is written out and has to agree
    // with MONTHLY_FEN in withdrawals.ts.
    return {
      availableIncomeAmount: yuanText(income.balance(userId)),
      minWithdrawalAmount: `${MIN_YUAN}`,
      remainingMonthlyWithdrawalAmount: yuanText(withdrawals.remainingFen(userId)),
      hasWithdrawToday: withdrawals.hasWithdrawnToday(userId),
      needIdentityMaterialForNewAccount: identity === undefined,
      canAddWithdrawAccount: canAdd,
      addWithdrawAccountDisabledReason: canAdd ? null : '提现账户已达上限，删除后可重新添加',
      identitySnapshot: identity ?? null,
      supportedAccountTypes: Object.keys(accountTypes),
      withdrawAccounts: accounts.of(userId).map((account) => show(account, call)),
      withdrawNotice: `1. 每天可提现一次，${MIN_YUAN}元起提，金额为整数。
2. 每月最多提现 5000 元。
3. 审核通过后打款，一般 1 个工作日内到账。
4. 若提现被拒绝，金额会退回可提现收入。`,
    }
  })

  api.user('POST', path, ({ userId, body }) => {
    // A missing or unreadable amount becomes NaN here, which the whole-number check in request
    // turns down.
    withdrawals.request(userId, Number(body.incomeAmount), readText(body.accountId))
  })

  api.user('POST', `${path}/records`, ({ userId, body }) => {
    const month = readText(body.monthKey)
    // The month is compared as the start of the local time, so monthKey must be written the same
    // way. The service lists the oldest first; reversing before paging puts the newest on page
    // one.
    const list = withdrawals
      .of(userId)
      .filter(({ createdAt }) => localTime(createdAt).startsWith(month))
      .toReversed()
    const { items, hasMore, ...page } = numberedPage(list, body.page, body.pageSize)
    return { ...page, noMore: !hasMore, list: items.map(recordOf) }
  })

  api.withPhotos.add(`${path}/account`)
  api.user('POST', `${path}/account`, ({ userId, body, origin }) => {
    const account = accounts.add(userId, {
      type: readText(body.type),
      realName: readText(body.realName),
      accountNo: readText(body.accountNo),
      bankName: readText(body.bankName),
      mobile: readText(body.mobile),
      idCard: readText(body.idCard),
      photos: [readText(body.idCardFrontPic), readText(body.idCardBackPic)],
      isDefault: body.isDefault === true,
    })
    // An account that is already signed when added gets no link, so the client can skip the
    // signing page.
    const needSign = !account.isSigned
    return { accountId: account.id, needSign, signUrl: needSign ? signUrlOf(account, origin) : null }
  })
  api.user('POST', `${path}/account/refresh/:id`, (call) =>
    show(accounts.refresh(call.userId, call.params.id ?? ''), call),
  )
  api.user('POST', `${path}/account/:id/default`, ({ userId, params }) =>
    accounts.setDefault(userId, params.id ?? ''),
  )
  api.user('DELETE', `${path}/account/:id`, ({ userId, params }) => accounts.delete(userId, params.id ?? ''))
}

function recordOf(withdrawal: Withdrawal): object {
  const { id, account, fen, status, remark, createdAt } = withdrawal
  // A refused withdrawal of 100 yuan still shows 100 as incomeAmount, but 0 as withdrawAmount and
  // no arrival time. Otherwise arrival is estimated one day after the request.
  const isOff = isRefused(withdrawal)
  return {
    id,
    accountType: account.type,
    accountRealName: account.realName,
    accountNo: account.accountNo,
    incomeAmount: yuanText(fen),
    withdrawAmount: yuanText(isOff ? 0 : fen),
    status,
    remark,
    serviceFee: yuanText(0),
    serviceFeeRate: 0,
    createTime: localTime(createdAt),
    estimatedArrivalTime: isOff ? null : localTime(createdAt + 86_400_000),
  }
}
