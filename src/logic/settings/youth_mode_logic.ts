import { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import type { ApiClient } from '../../lib_base/net/api_client'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { md5HexOfFile } from '../../lib_base/util/digest'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import { switchYouthMode } from '../../service/settings/youth_mode_api_service'
import { loadCurrentUserProfileFromServer } from '../../service/user/current_user_api_service'

/** Why a password is asked for. */
export type YouthModePasswordFlowStep = 'create' | 'confirm' | 'disable'

export interface YouthModeParts {
  /** Four digits; undefined when the user has thought better of it. */
  readonly askPassword: (step: YouthModePasswordFlowStep) => Promise<string | undefined>
  readonly users?: UserManager
  readonly api?: ApiClient
}

const hashPasswordValue = (password: string) => md5HexOfFile(new Blob([password]))

function tellFailure(error: unknown, failure: string): void {
  const text = errorToastText(error, '')
  AppToast.show(text ? `${failure}：${text}` : `${failure}，请稍后重试`)
}

/** Switches youth mode. Whatever changes that in the user's record also leads to the page that comes next. */
export class YouthModeLogic extends BaseLogic {
  readonly switching = new UserAction(this, { afterClose: 'tell', tell: tellFailure })
  readonly #askPassword: YouthModeParts['askPassword']
  readonly #users: UserManager

  constructor({ askPassword, users = registry.find(UserManager), api }: YouthModeParts) {
    super({ viewState: 'idle', api })
    this.#askPassword = askPassword
    this.#users = users
  }

  protected override onInit(): void {
    const { session, userId, youthMode } = this.#users
    const youthModePassword = youthMode.loadPasswordHash(userId)
    if (this.isEnabled) youthMode.persistPasswordHash(this.passwordHash, userId)
    else if (youthModePassword !== '') void session.change({ youthModePassword })
  }

  get passwordHash(): string {
    return this.#users.user.youthModePassword.trim()
  }
  get isEnabled(): boolean {
    return this.passwordHash !== ''
  }
  get statusText(): string {
    return this.isEnabled ? '已开启' : '未开启'
  }
  get primaryButtonLabel(): string {
    return this.isEnabled ? '关闭青少年模式' : '开启青少年模式'
  }

  handlePrimaryAction = (): Promise<void> => (this.isEnabled ? this.#disable() : this.#enable())

  async #enable(): Promise<void> {
    for (;;) {
      const password = await this.#askPassword('create')
      const repeated = password && (await this.#askPassword('confirm'))
      if (!password || !repeated) return
      if (password === repeated) return this.#switch(password, '开启青少年模式失败')
      AppToast.show('两次输入的密码不一致，请重新设置')
    }
  }

  async #disable(): Promise<void> {
    const password = await this.#askPassword('disable')
    if (password) await this.#switch(password, '关闭青少年模式失败')
  }

  async #switch(password: string, fallback: string): Promise<void> {
    await this.switching.runWith({ fallback }, async () => {
      const isDone = await this.#submit(await hashPasswordValue(password))
      if (isDone) AppToast.show(this.isEnabled ? '青少年模式已开启' : '青少年模式已关闭')
    })
  }

  /** True when the user's record says how things stand now. */
  async #submit(hash: string): Promise<boolean> {
    const { session } = this.#users
    const { passwordHash: before, isEnabled } = this
    const isWrong = isEnabled && hash !== before
    // One request switches both ways. After a lost answer it would undo what the one before it did. And support may have
    // lifted a lock whose password is forgotten; without a line a wrong one is just wrong.
    const known = await loadCurrentUserProfileFromServer(this.api).catch((error: unknown) => {
      if (!isWrong) throw error
    })
    if (known && !(await session.merge(known, 'account'))) return false
    if (this.passwordHash !== before) return true
    if (isWrong) {
      AppToast.show('密码错误，请重新输入')
      return false
    }
    const answer = await switchYouthMode(hash, this.api)
    return session.change({ youthModePassword: isEnabled ? '' : answer || hash })
  }
}
