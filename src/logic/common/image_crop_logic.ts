import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { logLine, stopwatch } from '../../lib_base/log/log_line'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import type { PictureArea } from '../../platform/image_edit/picture_edit'
import { type CommonImageCropArgs, UploadCropScene } from '../../service/media/crop/crop_records'
import { type EditedPicture, openEditedPicture } from '../../service/media/crop/edited_picture'
import { exportCroppedImage } from '../../service/media/crop/image_crop_export'

interface SceneSettings {
  readonly title: string
  /** Width over height. */
  readonly aspectRatio: number
  /** The longest side of the copy that is edited, and of the result. */
  readonly maxSide: number
}

const settingsOf: Readonly<Record<UploadCropScene, SceneSettings>> = {
  onboardingAvatar: { title: '裁剪头像', aspectRatio: 1, maxSide: 1280 },
  liveRoomCover: { title: '裁剪封面', aspectRatio: 1, maxSide: 1280 },
  companionSkillLevelScreenshot: { title: '裁剪等级截图', aspectRatio: 16 / 9, maxSide: 1600 },
}

export interface ImageCropSteps {
  readonly open: typeof openEditedPicture
  readonly export: typeof exportCroppedImage
}

export class ImageCropLogic extends BaseLogic {
  readonly settings: SceneSettings
  @reactive accessor picture: EditedPicture | undefined
  @reactive accessor isReady = false
  @reactive accessor hasFailed = false
  @reactive accessor isExporting = false
  readonly #args: CommonImageCropArgs
  readonly #elapsedMs = stopwatch()
  readonly #route: Route
  readonly #steps: ImageCropSteps
  #areaInFrame: (() => PictureArea) | undefined

  constructor(route: Route, steps: ImageCropSteps = { open: openEditedPicture, export: exportCroppedImage }) {
    super({ viewState: 'idle' })
    this.#route = route
    this.#steps = steps
    this.#args = route.args as CommonImageCropArgs
    this.settings = settingsOf[this.#args.scene]
    this.own(route.interceptBack(() => this.isBlocking))
  }

  /** The user can neither leave nor tap anything now, but for the way back while the picture loads. */
  get isBlocking(): boolean {
    return (this.isExporting || !this.isReady) && !this.hasFailed
  }

  protected override onInit(): void {
    const { sourcePath } = this.#args
    const { maxSide } = this.settings
    this.#log('page opened', { sourcePath, editingMaxSide: maxSide, exportMaxOutputSide: maxSide })
    this.#steps.open(sourcePath, maxSide).then((picture) => {
      this.picture = picture
    }, this.fail)
  }

  /** The editor shows the picture, and tells from now on what lies in its frame. */
  readonly begin = (areaInFrame: () => PictureArea): void => {
    const { width = 0, height = 0 } = this.picture?.shownSize ?? {}
    this.#log('page image ready', { elapsedMs: this.#elapsedMs(), decodedImage: `${width}x${height}` })
    this.#areaInFrame = areaInFrame
    this.isReady = true
  }

  readonly fail = (): void => {
    if (!this.isAlive) return
    this.#warn('page image load failed', { elapsedMs: this.#elapsedMs(), sourcePath: this.#args.sourcePath })
    this.isReady = false
    this.hasFailed = true
  }

  readonly confirm = async (): Promise<void> => {
    if (!this.isReady || this.isExporting || !this.picture || !this.#areaInFrame) return
    const { sourcePath, traceId } = this.#args
    this.#log('confirm tapped', { elapsedMs: this.#elapsedMs(), sourcePath })
    this.isExporting = true
    try {
      const result = await this.#steps.export({
        picture: this.picture,
        area: this.#areaInFrame(),
        maxOutputSide: this.settings.maxSide,
        sourcePath,
        traceId,
      })
      if (!this.isAlive) return
      const { asset, ...outcome } = result
      this.#log('page finished', { status: 'completed', ...outcome, pageElapsedMs: this.#elapsedMs() })
      this.#route.close(result)
    } catch (error) {
      if (!this.isAlive) return
      this.toastError(error, '图片裁剪失败，请重试')
      this.#warn('page failed', { pageElapsedMs: this.#elapsedMs(), error })
    } finally {
      this.isExporting = false
    }
  }

  readonly cancel = (): void => {
    if (this.isExporting) return
    this.#log('page closed', { status: 'canceled', pageElapsedMs: this.#elapsedMs() })
    this.#route.close()
  }

  #log(what: string, fields: Readonly<Record<string, unknown>>): void {
    logger.info(this.#line(what, fields))
  }

  #warn(what: string, fields: Readonly<Record<string, unknown>>): void {
    logger.warning(this.#line(what, fields))
  }

  #line(what: string, fields: Readonly<Record<string, unknown>>): string {
    const { traceId, scene } = this.#args
    return logLine(`common image crop ${what}`, {
      traceId: traceId.trim(),
      scene: UploadCropScene[scene],
      ...fields,
    })
  }
}
