import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { TextController } from '../../lib_base/controller/text_controller'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { CompanionInviteNoteConfigResp } from '../../model/companion/companion_invite_note_config_resp'
import { CompanionManageApiService } from '../../service/companion/companion_manage_api_service'

export const NOTE_LENGTH = 250

/** The note that visitors of a companion's space get, and whether they get it. */
export class CompanionInviteNoteLogic extends BaseLogic {
  /** As the back end has it. */
  @reactive accessor config = CompanionInviteNoteConfigResp.fromJson({})
  /** As it is switched here; saved with the text. */
  @reactive accessor autoSendEnabled = false
  readonly contentController = new TextController()
  readonly #service = new CompanionManageApiService(this.api)
  readonly #loads = new SingleFlight<void>()
  readonly #saving = new UserAction(this, {
    fallback: '保存失败',
    afterClose: 'keepQuiet',
    log: '邀约小纸条保存失败',
  })

  protected override onInit(): void {
    void this.loadConfig()
  }

  get isSaving(): boolean {
    return this.#saving.isRunning
  }

  /** In UTF-16 units, which the back end counts. */
  get contentLength(): number {
    return this.contentController.text.length
  }

  loadConfig = (): Promise<void> =>
    this.#loads.run(async () => {
      this.setBusy()
      try {
        this.config = await this.#service.fetchInviteNote()
        this.contentController.text = this.config.content
        this.autoSendEnabled = this.config.autoSendEnabled
        this.setIdle()
      } catch (error) {
        logger.error('邀约小纸条加载失败', { error })
        this.setError(9999, '邀约小纸条加载失败')
      }
    })

  /** What is typed or switched meanwhile stays. */
  save = async (): Promise<void> => {
    const { autoSendEnabled } = this
    const { text } = this.contentController
    const content = text.trim()
    if (content === '') return AppToast.show('请输入小纸条内容')
    if (content.length > NOTE_LENGTH) return AppToast.show(`小纸条内容最多${NOTE_LENGTH}字`)
    await this.#saving.run(async () => {
      const config = await this.#service.saveInviteNote(content, autoSendEnabled)
      if (!this.isAlive) return
      this.config = config
      if (this.contentController.text === text) this.contentController.text = config.content
      if (this.autoSendEnabled === autoSendEnabled) this.autoSendEnabled = config.autoSendEnabled
      AppToast.show('保存成功')
    })
  }
}
