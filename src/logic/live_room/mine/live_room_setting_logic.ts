/*
 * Loads the user's room into a profile form and saves the whole form back. Loading has to succeed
 * once before save does anything, since it supplies the room id. Saving and cover uploads lock
 * each other out through isLocked, and a successful save hands the updated room to the caller.
 */
import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import { toastLiveRoomManageError } from '../live_room_refusals'
import { LiveRoomProfileForm } from './live_room_profile_form'

/** The settings of the user's own room, changed from inside a room. */
export class LiveRoomSettingLogic extends BaseLogic {
  readonly form = new LiveRoomProfileForm(this)
  readonly #saving = new UserAction(this, {
    fallback: '保存失败，请重试',
    afterClose: 'tell',
    log: '保存语音房设置失败',
    tell: toastLiveRoomManageError,
  })
  #room: MyLiveRoomInfo | undefined
  readonly #gateway = new LiveRoomApiGateway(this.api)

  protected override onInit(): void {
    void this.loadInitial()
  }

  get isSaving(): boolean {
    return this.#saving.isRunning
  }

  get isLocked(): boolean {
    return this.isSaving || this.form.isUploadingCover
  }

  loadInitial = async (): Promise<void> => {
    this.setBusy()
    try {
      const room = await this.#gateway.fetchMyRoom()
      // An answer without a room is shown as an error, and save stays without effect because #room
      // isn't set.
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
    const { id } = this.#room ?? {}
    // Covers a room that hasn't loaded as well as a save or upload under way, so a double tap
    // sends one request.
    if (id === undefined || this.isLocked) return undefined
    const problem = this.form.problem('请选择房间背景')
    if (problem) {
      AppToast.show(problem)
      return undefined
    }
    return this.#saving.run(async () => {
      // Sends the announcement as written, so an emptied one clears the old text.
      const room = await this.#gateway.updateMyRoom(id, this.form.profile)
      // After closing, the caller gets nothing even though the save went through.
      if (!this.isAlive) return undefined
      AppToast.show('保存成功')
      return room
    })
  }
}
