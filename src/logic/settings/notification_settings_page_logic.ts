import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import { UserSnapshots } from '../../manager/user/user_snapshots'
import { NotificationSettingsSnapshot } from '../../model/settings/notification_settings_snapshot'
import { browserPreferences } from '../../platform/preferences/preferences'
import { AppPermissionService } from '../../service/permission/app_permission_service'

export type NotificationSetting = 'chatMessageEnabled' | 'liveStartNotificationEnabled'

interface Parts {
  readonly users: Pick<UserManager, 'userId'>
  readonly permissions: Pick<AppPermissionService, 'request'>
  readonly preferences: typeof browserPreferences
}

/** Of what the user wants to be reminded. That stays on this phone. */
export class NotificationSettingsPageLogic extends BaseLogic {
  @reactive accessor snapshot: NotificationSettingsSnapshot
  /** The system is asking for its permission. */
  @reactive accessor isAsking = false
  readonly #userId: string
  readonly #permissions: Parts['permissions']
  readonly #snapshots: UserSnapshots

  constructor({
    users = registry.find(UserManager),
    permissions = registry.find(AppPermissionService),
    preferences = browserPreferences,
  }: Partial<Parts> = {}) {
    super({ viewState: 'idle' })
    this.#userId = users.userId
    this.#permissions = permissions
    this.#snapshots = new UserSnapshots('通知设置', 'veltrano_notification_settings_snapshot_v1', preferences)
    this.snapshot = NotificationSettingsSnapshot.fromJson(this.#snapshots.load(this.#userId))
  }

  async set(setting: NotificationSetting, isOn: boolean): Promise<void> {
    if (this.isAsking || (isOn && !(await this.#isPermitted()))) return
    const snapshot = this.snapshot.copyWith({ [setting]: isOn })
    try {
      this.#snapshots.save(this.#userId, snapshot)
      this.snapshot = snapshot
    } catch {
      AppToast.show('保存通知设置失败，请稍后重试')
    }
  }

  async #isPermitted(): Promise<boolean> {
    this.isAsking = true
    const answer = await this.#permissions.request('systemNotification')
    this.isAsking = false
    return answer === 'granted' && this.isAlive
  }
}
