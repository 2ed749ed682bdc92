import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { RefreshController, type RefreshResult } from '../../lib_base/controller/refresh_controller'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { IncomeWalletPageResp } from '../../model/wallet/income_wallet_page_resp'
import { WalletRecordApiService } from '../../service/wallet/wallet_record_api_service'

/** What a companion has earned, and the ways on from there. */
export class IncomeWalletLogic extends BaseLogic {
  @reactive accessor pageInfo = IncomeWalletPageResp.fromJson({})
  readonly refreshController = new RefreshController()
  readonly #service = new WalletRecordApiService(this.api)
  readonly #loads = new SingleFlight<void>()

  protected override onInit(): void {
    void this.loadInitial()
  }

  loadInitial = (): Promise<void> =>
    this.#loads.run(async () => {
      this.setBusy()
      try {
        await this.#load()
      } catch (error) {
        logger.error('收入钱包初始加载失败', { error })
        this.setFailed(error, '收入页加载失败')
      }
    })

  /** Loads the page anew while it stays in sight. */
  refreshPage = async (): Promise<RefreshResult> => {
    if (this.#loads.isRunning()) {
      await this.loadInitial()
      return 'refused'
    }
    try {
      await this.#load()
      return 'success'
    } catch (error) {
      logger.error('收入钱包刷新失败', { error })
      if (this.isAlive) this.toastError(error, '收入页刷新失败')
      return 'fail'
    }
  }

  tapRecordEntry = () => openPage('/wallet/income/records')

  async tapWithdraw(): Promise<void> {
    if ((await openPage('/wallet/withdraw')) === true) await this.refreshPage()
  }

  async #load(): Promise<void> {
    this.pageInfo = await this.#service.fetchIncomeInfo()
    this.setIdle()
  }
}
