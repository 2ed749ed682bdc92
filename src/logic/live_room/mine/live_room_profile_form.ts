/*
 * Holds the editable cover, name, theme and announcement of a room, for the logics that load and
 * save it. They call fill with a loaded profile, ask problem before saving and send what profile
 * returns. A cover takes its own path through picker, cropper and upload, and reaches coverUrl
 * only at the end.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { TextController } from '../../../lib_base/controller/text_controller'
import { UserAction } from '../../../lib_base/controller/user_action'
import type { Route } from '../../../lib_base/routers/route'
import { countCharacters } from '../../../lib_base/util/characters'
import type {
  LiveRoomProfileDraft,
  LiveRoomThemeOption,
} from '../../../model/live_room/mine/my_live_room_info'
import { UserSelectedImageCropper } from '../../../service/media/crop/user_selected_image_cropper'
import { AppMediaPickerService } from '../../../service/media/picker/app_media_picker_service'
import { AppUploadService } from '../../../service/upload/app_upload_service'

export const longestRoomName = 20

/** How a room will present itself, as its owner is writing it. */
export class LiveRoomProfileForm {
  readonly name = new TextController()
  @reactive accessor coverUrl = ''
  @reactive accessor themeId = ''
  @reactive accessor themeName = ''
  @reactive accessor announcement = ''
  readonly #uploading: UserAction

  constructor(owner: { readonly isAlive: boolean }) {
    this.#uploading = new UserAction(owner, {
      fallback: '封面上传失败，请重试',
      afterClose: 'tell',
      log: '语音房封面上传失败',
    })
  }

  get isUploadingCover(): boolean {
    return this.#uploading.isRunning
  }

  /** Without a profile, what stands there stays. */
  fill(profile: LiveRoomProfileDraft | undefined): void {
    // Keeps what has been written when the room has no profile to show.
    if (!profile) return
    // The name goes in as it is; problem and profile trim it when they read it.
    this.name.text = profile.name
    this.coverUrl = profile.coverUrl.trim()
    this.themeId = profile.themeId.trim()
    this.themeName = profile.themeName.trim()
    this.announcement = profile.announcement.trim()
  }

  chooseTheme({ id, name }: LiveRoomThemeOption): void {
    this.themeId = id.trim()
    // A theme with a blank name keeps the name shown before, though the id changes.
    this.themeName = name.trim() || this.themeName
  }

  /** Nothing changes for who backs out. */
  pickCover(page: Route): Promise<void> {
    return this.#uploading.run(async () => {
      const path = await this.#pickPicture(page)
      // An empty path stands for a cancelled pick or crop, and coverUrl keeps its old value.
      if (path === '' || !page.isOpen) return
      const { accessUrl } = await new AppUploadService().uploadLocalFile(path, 'liveRoomCover')
      // The page may have closed during the upload; the result is then dropped.
      if (page.isOpen) this.coverUrl = accessUrl.trim()
    })
  }

  async #pickPicture(page: Route): Promise<string> {
    const picker = registry.find(AppMediaPickerService)
    const picked = await picker.pickSingleImage({ page, scene: 'liveRoomCover', confirmLabel: '完成' })
    if (!picked?.path.trim() || !page.isOpen) return ''
    const cropped = await UserSelectedImageCropper.instance.cropSelectedImage(
      page,
      picked.path,
      'liveRoomCover',
    )
    return cropped?.sourcePath.trim() ?? ''
  }

  /** What is still missing or too long; nothing when the room can be saved. */
  problem(withoutTheme: string): string | undefined {
    // Checks run in a fixed order and only the first problem is told: cover, empty name, long
    // name, theme. The caller words the theme message.
    const name = this.name.text.trim()
    if (this.coverUrl === '') return '请上传房间封面'
    if (name === '') return '请输入房间名称'
    // Counts characters as the user sees them: 20 thumbs-up with a skin tone pass, though their
    // length in UTF-16 units is 80.
    if (countCharacters(name) > longestRoomName) return `房间名称最多${longestRoomName}字`
    return this.themeId === '' ? withoutTheme : undefined
  }

  get profile() {
    const { coverUrl, themeId, announcement } = this
    // The theme goes by id alone; themeName is only for display and isn't sent.
    return { coverUrl, name: this.name.text.trim(), themeId, announcement }
  }
}
