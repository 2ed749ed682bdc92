/*
 * Fetches the member levels as soon as the logic starts and turns the answer into a page state:
 * idle with levels, empty without, failed on an error. The first load and a retry share one
 * SingleFlight.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { SingleFlight } from '../../lib_base/util/single_flight'
import type { MemberLevelPageResp } from '../../model/member/member_level_models'
import { MemberLevelApiService } from '../../service/member/member_level_api_service'

/** How far the user has come as a member. */
export class MemberLevelLogic extends BaseLogic {
  @reactive accessor pageData: MemberLevelPageResp | undefined
  readonly #service = new MemberLevelApiService(this.api)
  readonly #loads = new SingleFlight<void>()

  protected override onInit(): void {
    void this.loadInitial()
  }

  loadInitial = (): Promise<void> =>
    this.#loads.run(async () => {
      this.setBusy()
      try {
        this.pageData = await this.#service.fetchLevels()
        if (this.pageData.levels.length > 0) this.setIdle()
        else this.setEmpty()
      } catch (error) {
        // The error stops here, so the promise that onInit drops can't reject. After a failed
        // fetch pageData keeps its former value.
        logger.error('会员等级信息加载失败', { error })
        this.setFailed(error, '加载失败，请重试')
      }
    })
}
