import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { openWebPage } from '../../lib_base/routers/open_web_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import {
  type AddWithdrawAccountReq,
  AddWithdrawAccountResp,
  WithdrawAccountItem,
  type WithdrawPageResp,
} from '../../model/wallet/withdraw_models'
import type { AppWithdrawApiService } from '../../service/wallet/withdraw_api_service'

/** The page whose accounts these are. */
interface WithdrawPageState {
  pageInfo: WithdrawPageResp | undefined
  selectedAccountId: string | undefined
  reload(preferredAccountId?: string): Promise<void>
}

/**
 * The user's accounts for withdrawals, one action at a time. What the back end has accepted shows at once, whether
 * the page can be loaded anew or not.
 */
export class WithdrawAccounts {
  @reactive accessor busyAccountId: string | undefined
  readonly #page: WithdrawPageState
  readonly #service: AppWithdrawApiService

  constructor(page: WithdrawPageState, service: AppWithdrawApiService) {
    this.#page = page
    this.#service = service
  }

  get #list(): readonly WithdrawAccountItem[] {
    return this.#page.pageInfo?.withdrawAccounts ?? []
  }

  #change(withdrawAccounts: readonly WithdrawAccountItem[]): void {
    this.#page.pageInfo = this.#page.pageInfo?.copyWith({ withdrawAccounts })
  }

  /** False when it wasn't added; the user knows why. */
  async add(request: AddWithdrawAccountReq): Promise<boolean> {
    const known = new Set(this.#list.map(({ id }) => id))
    let added: AddWithdrawAccountResp
    try {
      added = await this.#service.addWithdrawAccount(request)
      this.#change([...this.#list, accountOf(request, added)])
      await this.#page.reload(added.accountId)
    } catch (error) {
      // The account may be there all the same, when only this answer or an earlier one was lost.
      await this.#page.reload()
      const account = this.#list.find((each) => isThat(request, each, known))
      if (!account) {
        fail('添加提现账户失败', error)
        return false
      }
      added = answerFor(account)
      if (account.isActive) this.#page.selectedAccountId = account.id
    }
    const { accountId, needSign, signUrl, message } = added
    if (needSign && signUrl) {
      await openSigning(signUrl)
      await this.refreshStatus(accountId)
    }
    AppToast.show(message ?? '提现账户已添加')
    return true
  }

  refreshStatus = (id: string): Promise<void> =>
    this.#act(id, ['刷新提现账户状态失败', '刷新账户状态失败'], () => this.#refresh(id))

  async continueSign({ id, signUrl }: WithdrawAccountItem): Promise<void> {
    if (!signUrl) return AppToast.show('当前账户暂无签约链接')
    await this.#act(id, ['继续签约后刷新账户状态失败', '账户状态刷新失败'], async () => {
      await openSigning(signUrl)
      await this.#refresh(id)
    })
  }

  delete = (id: string): Promise<void> =>
    this.#act(id, ['删除提现账户失败'], async () => {
      await this.#service.deleteWithdrawAccount(id)
      if (this.#page.selectedAccountId === id) this.#page.selectedAccountId = undefined
      this.#change(this.#list.filter((account) => account.id !== id))
      AppToast.show('提现账户已删除')
      await this.#page.reload()
    })

  async setDefault(id: string): Promise<void> {
    const account = this.#page.pageInfo?.findAccount(id)
    if (!account) return AppToast.show('当前账户不存在')
    if (!account.isActive) return AppToast.show('仅可将可用账户设为默认账户')
    if (account.isDefault) {
      this.#page.selectedAccountId = id
      return
    }
    await this.#act(id, ['设置默认提现账户失败'], async () => {
      await this.#service.setDefaultWithdrawAccount(id)
      this.#change(this.#list.map((each) => each.copyWith({ isDefault: each.id === id })))
      this.#page.selectedAccountId = id
      AppToast.show('已设为默认提现账户')
      await this.#page.reload(id)
    })
  }

  async #refresh(id: string): Promise<void> {
    const fresh = await this.#service.refreshWithdrawAccount(id)
    this.#change(this.#list.map((account) => (account.id === fresh.id ? fresh : account)))
    await this.#page.reload(id)
  }

  /** Does nothing while another action runs. */
  async #act(
    id: string,
    [failure, toast]: readonly [string, string?],
    run: () => Promise<void>,
  ): Promise<void> {
    if (this.busyAccountId !== undefined) return
    this.busyAccountId = id
    try {
      await run()
    } catch (error) {
      fail(failure, error, toast)
      // The action may be done all the same, now or at an earlier try.
      await this.#page.reload()
    } finally {
      this.busyAccountId = undefined
    }
  }
}

const openSigning = (signUrl: string) => openWebPage(signUrl, '提现签约')

function fail(failure: string, error: unknown, toast = failure): void {
  logger.error(failure, { error })
  toastError(error, toast)
}

/** What is known of a new account until the back end lists it. */
const accountOf = (
  { type, realName, accountNo, isDefault }: AddWithdrawAccountReq,
  { accountId: id, needSign, signUrl }: AddWithdrawAccountResp,
) =>
  new WithdrawAccountItem({
    id,
    type,
    realName,
    accountNo: type === 'wechat' ? '' : accountNo,
    isDefault,
    status: 'pending',
    signUrl,
    actionType: needSign ? 'continueSign' : 'verifyStatus',
  })

/** The account just asked for, not one of before. Of a WeChat account nobody knows the number. */
const isThat = (
  { type, accountNo }: AddWithdrawAccountReq,
  account: WithdrawAccountItem,
  known: ReadonlySet<string>,
): boolean =>
  account.type === type &&
  !known.has(account.id) &&
  (type === 'wechat' || account.accountNo === accountNo.trim())

const answerFor = ({ id, actionType, signUrl }: WithdrawAccountItem) =>
  AddWithdrawAccountResp.fromJson({ accountId: id, needSign: actionType === 'continueSign', signUrl })
