/*
 * Writes a changed setting into the user's record before the request goes out, then settles it
 * with the answer or puts the old value back. Both public updates run through one private method,
 * which marks the setting as being stored, drops reads of the record already under way, shows the
 * new value and only then calls the service. The session taken at the start decides whether the
 * outcome still matters after the wait. The two settings may be stored at the same time, but one
 * setting never has two requests running.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { LostAnswer } from '../../../lib_base/net/api_result'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import type { UserManager } from '../../../manager/user/user_manager'
import type { UserSession } from '../../../manager/user/user_session'
import type { CompanionManageOverviewResp } from '../../../model/companion/companion_manage_overview_resp'
import { CompanionSummaryResp } from '../../../model/user/companion_summary_resp'
import type { HomeProfileApiService } from '../../../service/home/home_profile_api_service'

const settings = { acceptOrderStatus: '接单', onlineVisibilityStatus: '在线' }
type Setting = keyof typeof settings

const toasts: Readonly<Record<string, string>> = {
  available: '已开启接单',
  unavailable: '已暂停接单',
  online: '已设为在线',
  hidden: '已设为隐身',
}

/** Where the user's record is read again. */
interface UserRecordLooks {
  /** What was asked for before a change knows nothing of it. */
  readonly drop: () => void
  readonly repeat: () => void
}

/** Whether a companion takes orders, and is seen online. A change shows at once, and goes back when it fails. */
export class HomeProfileCompanionStatus {
  /** What is being stored. */
  @reactive accessor submitting: ReadonlySet<Setting> = new Set()
  /** Both settings are or were being stored: an answer may know nothing yet of the other change. */
  #isOverlapping = false
  readonly #users: UserManager
  readonly #service: HomeProfileApiService
  readonly #record: UserRecordLooks

  constructor(users: UserManager, service: HomeProfileApiService, record: UserRecordLooks) {
    this.#users = users
    this.#service = service
    this.#record = record
  }

  get summary(): CompanionSummaryResp {
    return (
      this.#users.user.companionSummary ??
      CompanionSummaryResp.fromJson({ applicationStatus: 'APPROVED', canSwitchPanel: true })
    )
  }

  updateAcceptOrderStatus = (status: 'available' | 'unavailable'): Promise<void> =>
    this.#change('acceptOrderStatus', status, () => this.#service.changeAcceptOrderStatus(status))

  updateOnlineVisibility = (status: 'online' | 'hidden'): Promise<void> =>
    this.#change('onlineVisibilityStatus', status, () => this.#service.changeOnlineVisibility(status))

  async #change(
    setting: Setting,
    status: string,
    store: () => Promise<CompanionManageOverviewResp>,
  ): Promise<void> {
    const before = this.summary[setting]
    // Turning away a setting that is still being stored also keeps the old value fit to go back
    // to: no second change of the same setting can start from a value that isn't confirmed yet.
    if (this.submitting.has(setting) || before === status) return
    const { session } = this.#users
    const name = `我的页陪玩${settings[setting]}状态切换`
    logger.info(`${name}开始: from=${before} to=${status}`)
    // Read before this setting joins the set, so a lone change gives false and the second of two
    // gives true. The first one, still waiting, then sees true as well when its answer comes, even
    // if the second has ended by then.
    this.#isOverlapping = this.submitting.size > 0
    this.submitting = new Set([...this.submitting, setting])
    this.#record.drop()
    this.#show({ [setting]: status })
    let isLost = false
    try {
      const answer = await store()
      if (!session.isCurrent) return
      await this.#keep(answer, setting, session)
      AppToast.show(toasts[status] ?? '')
    } catch (error) {
      logger.error(`${name}失败: to=${status}`, { error })
      if (!session.isCurrent) return
      // Only this setting goes back, so a change of the other one shown meanwhile stays.
      this.#show({ [setting]: before })
      toastError(error, '状态更新失败，请重试')
      isLost = error instanceof LostAnswer
    } finally {
      // Runs after the early returns too, so the setting is freed even when the session has ended.
      // It must come before the repeated look, because a refresh skips the user's record while the
      // set holds anything.
      this.submitting = new Set([...this.submitting].filter((each) => each !== setting))
      // The back end may have made the change.
      if (isLost) this.#record.repeat()
    }
  }

  /** The back end has it, so a phone that can't store it is no failure. */
  async #keep(answer: CompanionManageOverviewResp, setting: Setting, session: UserSession): Promise<void> {
    const { applicationStatus, canManage, primaryCompanionSkillId } = answer
    // If orders are paused while hiding is still being stored, the answer may say online. The
    // record's hidden is kept then, and only acceptOrderStatus is taken from the answer, by the
    // copyWith below.
    const { acceptOrderStatus, onlineVisibilityStatus } = this.#isOverlapping ? this.summary : answer
    const summary = new CompanionSummaryResp({
      applicationStatus,
      canSwitchPanel: canManage,
      acceptOrderStatus,
      onlineVisibilityStatus,
      primaryCompanionSkillId,
      displayOnlineStatus: '',
    })
    const companionSummary = withDisplayStatus(summary.copyWith({ [setting]: answer[setting] }))
    try {
      await session.change({ companionSummary })
    } catch (error) {
      logger.error('我的页陪玩状态保存失败', { error })
    }
  }

  /** Stores nothing. */
  #show(change: Partial<CompanionSummaryResp>): void {
    const companionSummary = withDisplayStatus(this.summary.copyWith(change))
    this.#users.user = this.#users.user.copyWith({ companionSummary })
  }
}

/**
 * Derived anew on both paths that write the summary, so it can't disagree with the visibility:
 * hidden gives OFFLINE, and anything else gives ONLINE.
 */
const withDisplayStatus = (summary: CompanionSummaryResp): CompanionSummaryResp =>
  summary.copyWith({
    displayOnlineStatus: summary.onlineVisibilityStatus === 'hidden' ? 'OFFLINE' : 'ONLINE',
  })
