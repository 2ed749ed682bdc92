/*
 * Covers a withdrawal from the page that offers it to the records of past ones, and the accounts
 * that the money can go to. Every method describes one request for answerOf and keeps nothing
 * afterwards. The id of an account ties the calls together: submitWithdraw sends it in the body,
 * whereas the calls that refresh, delete or choose an account put it into the path and share the
 * rest of their description through #onAccount.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf, type Order } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import {
  AddWithdrawAccountReq,
  AddWithdrawAccountResp,
  WithdrawAccountItem,
  WithdrawPageResp,
} from '../../model/wallet/withdraw_models'
import { WithdrawRecordPageReq, WithdrawRecordPageResp } from '../../model/wallet/withdraw_record_models'

/** Income on its way to an account of the user's own. Each call fails with a text for the user. */
export class AppWithdrawApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchWithdrawPageInfo = (): Promise<WithdrawPageResp> =>
    answerOf(this.api, {
      name: '提现页信息请求',
      path: ApiPaths.wallet.withdrawInfo,
      parser: asRecord(WithdrawPageResp),
      fallback: '提现页读取失败，请稍后重试',
    })

  /** In whole yuan. */
  submitWithdraw = (incomeAmount: number, accountId: string): Promise<void> =>
    answerOf(this.api, {
      method: 'post',
      name: '提现申请提交',
      about: `incomeAmount=${incomeAmount} accountId=${accountId}`,
      path: ApiPaths.wallet.withdraw,
      data: { incomeAmount, accountId },
      fallback: '提现申请提交失败，请稍后重试',
    })

  /**
   * `about` names the type of the account and nothing else of it; the details go into the body.
   */
  addWithdrawAccount = (account: AddWithdrawAccountReq): Promise<AddWithdrawAccountResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '提现账户添加',
      about: `type=${account.type}`,
      path: ApiPaths.wallet.withdrawAccount,
      data: AddWithdrawAccountReq.toJson(account),
      parser: asRecord(AddWithdrawAccountResp),
      fallback: '添加提现账户失败，请稍后重试',
    })

  /** Has the back end look how the account stands now. */
  refreshWithdrawAccount = (id: string): Promise<WithdrawAccountItem> =>
    answerOf(this.api, {
      ...this.#onAccount('提现账户状态刷新', id),
      path: AppApiConfig.walletWithdrawAccountRefreshPath(id),
      parser: asRecord(WithdrawAccountItem),
      fallback: '刷新账户状态失败，请稍后重试',
    })

  /**
   * The method has to come after the spread: #onAccount brings 'post', and the later property
   * wins. The other way round this would post to the account's path.
   */
  deleteWithdrawAccount = (id: string): Promise<void> =>
    answerOf(this.api, {
      ...this.#onAccount('提现账户删除', id),
      method: 'delete',
      path: AppApiConfig.walletWithdrawAccountItemPath(id),
      fallback: '删除提现账户失败，请稍后重试',
    })

  /**
   * Sends no body, as the path names the account. The promise brings no account back, so a list
   * that is on the screen has to be read anew or changed by the caller.
   */
  setDefaultWithdrawAccount = (id: string): Promise<void> =>
    answerOf(this.api, {
      ...this.#onAccount('默认提现账户设置', id),
      path: AppApiConfig.walletWithdrawAccountDefaultPath(id),
      fallback: '设置默认提现账户失败，请稍后重试',
    })

  fetchWithdrawRecords = (request: WithdrawRecordPageReq): Promise<WithdrawRecordPageResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '提现记录请求',
      about: `page=${request.page} monthKey=${request.monthKey ?? ''}`,
      path: ApiPaths.wallet.withdrawRecords,
      data: WithdrawRecordPageReq.toJson(request),
      parser: asRecord(WithdrawRecordPageResp),
      describe: ({ list, total }) => `count=${list.length} total=${total}`,
      fallback: '提现记录读取失败，请稍后重试',
    })

  /**
   * What the calls on a single account have in common. `satisfies` checks the fields against Order
   * and still keeps the exact type, so the callers' spreads are known to hold a method and a name.
   * It may stand below the fields that use it, because they look it up when they are called, not
   * while the object is being built.
   */
  #onAccount = (name: string, id: string) =>
    ({ method: 'post', name, about: `accountId=${id}` }) satisfies Partial<Order>
}
