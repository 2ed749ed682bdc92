import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { isHandledByHook } from '../../../lib_base/net/exception_handle'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import { resolveLiveRoomManageErrorMessage } from '../live_room_refusals'
import { LiveRoomProfileForm } from './live_room_profile_form'

/** The settings of the user's own room, changed from inside a room. */
export class LiveRoomSettingLogic extends BaseLogic {
  @reactive accessor isSaving = false
  readonly form = new LiveRoomProfileForm()
  #room: MyLiveRoomInfo | undefined
  readonly #gateway = new LiveRoomApiGateway(this.api)

  protected override onInit(): void {
    void this.loadInitial()
  }

  get isLocked(): boolean {
    return this.isSaving || this.form.isUploadingCover
  }

  loadInitial = async (): Promise<void> => {
    this.setBusy()
    try {
      const room = await this.#gateway.fetchMyRoom()
      if (!room) return this.setError(-1, '未找到语音房')
      this.#room = room
      this.form.fill(room.displayProfile)
      this.setIdle()
    } catch (error) {
      logger.error('加载语音房设置失败', { error })
      this.setError(-1, BaseLogic.resolveErrorMessage(error, '加载语音房设置失败'))
    }
  }

  /** The room as it is now; nothing when it isn't saved, and the user knows why. */
  async save(): Promise<MyLiveRoomInfo | undefined> {
    if (!this.#room || this.isLocked) return undefined
    const problem = this.form.problem('请选择房间背景')
    if (problem) {
      AppToast.show(problem)
      return undefined
    }
    this.isSaving = true
    try {
      const room = await this.#gateway.updateMyRoom(this.#room.id, this.form.profile)
      if (!this.isAlive) return undefined
      AppToast.show('保存成功')
      return room
    } catch (error) {
      logger.error('保存语音房设置失败', { error })
      if (!isHandledByHook(error)) {
        AppToast.show(resolveLiveRoomManageErrorMessage(error, '保存失败，请重试'))
      }
      return undefined
    } finally {
      this.isSaving = false
    }
  }
}
