import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { AppVersionUpdateDialogData } from '../../model/system/app_version_update_dialog_data'
import { AppVersionInAppUpdateService } from '../../service/system/app_version_in_app_update_service'

export type AppVersionUpdateDialogResult = 'acknowledged' | 'deferred' | 'installStarted'

type AppVersionUpdatePhase = 'idle' | 'downloading' | 'downloaded' | 'installing'

const handedOver = {
  installerOpened: '已打开系统安装器，请按提示完成更新',
  packageSaved: '安装包已保存',
} as const

/** Takes a newer version from its download to the installer. */
export class AppVersionUpdateLogic extends BaseLogic {
  @reactive accessor phase: AppVersionUpdatePhase = 'idle'
  @reactive accessor progress = 0
  @reactive accessor errorText = ''
  #packagePath = ''

  constructor(
    readonly data: AppVersionUpdateDialogData,
    private readonly finish: (result: AppVersionUpdateDialogResult) => void,
    private readonly updates: Pick<
      AppVersionInAppUpdateService,
      'downloadApk' | 'installApk'
    > = new AppVersionInAppUpdateService(),
  ) {
    super({ viewState: 'idle' })
  }

  get isWorking(): boolean {
    return this.phase === 'downloading' || this.phase === 'installing'
  }

  get canDefer(): boolean {
    return !this.data.forceUpdate && this.data.hasDownloadUrl && !this.isWorking
  }

  get primaryText(): string {
    if (!this.data.hasDownloadUrl) return '知道了'
    return {
      idle: '立即更新',
      downloading: `正在下载 ${Math.round(this.progress * 100)}%`,
      downloaded: '点击安装',
      installing: '正在打开安装器',
    }[this.phase]
  }

  defer = () => this.finish('deferred')

  goOn = async (): Promise<void> => {
    if (this.isWorking) return
    if (!this.data.hasDownloadUrl) this.finish('acknowledged')
    else if (this.#packagePath === '') await this.#download()
    else await this.#install()
  }

  async #download(): Promise<void> {
    this.phase = 'downloading'
    this.progress = 0
    this.errorText = ''
    const download = new AbortController()
    const cancel = this.own(() => download.abort())
    try {
      const path = await this.updates.downloadApk(this.data, {
        signal: download.signal,
        onProgress: (fraction) => {
          this.progress = fraction
        },
      })
      if (!this.isAlive) return
      this.#packagePath = path
      this.progress = 1
    } catch (error) {
      this.#fail(error, 'idle')
      return
    } finally {
      this.disown(cancel)
    }
    await this.#install()
  }

  async #install(): Promise<void> {
    this.phase = 'installing'
    this.errorText = ''
    try {
      const outcome = await this.updates.installApk(this.#packagePath)
      if (!this.isAlive) return
      // The installer speaks for itself, unless this dialog stays in front of it.
      if (this.data.forceUpdate || outcome === 'packageSaved') AppToast.show(handedOver[outcome])
      if (this.data.forceUpdate) this.phase = 'downloaded'
      else this.finish('installStarted')
    } catch (error) {
      this.#fail(error, 'downloaded')
    }
  }

  #fail(error: unknown, phase: AppVersionUpdatePhase): void {
    if (!this.isAlive) return
    this.phase = phase
    this.errorText = BaseLogic.resolveErrorMessage(error, '更新失败，请稍后重试')
    AppToast.show(this.errorText)
  }
}
