import { BaseLogic, type BaseLogicOptions } from '../../../lib_base/controller/base_logic'
import { UserAction } from '../../../lib_base/controller/user_action'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { type PictureUploadParts, PictureUploads } from './picture_uploads'

export interface PictureFormOptions extends BaseLogicOptions, PictureUploadParts {}

interface PictureForm {
  /** As the log names it. */
  readonly name: string
  readonly scene: 'feedbackImage' | 'reportImage'
  readonly maxPictures: number
  readonly done: string
  readonly failed: string
}

/** A form with pictures. Once it has arrived its page closes with the answer; until then it keeps all that it holds. */
export abstract class PictureFormLogic<Answer> extends BaseLogic {
  readonly submitting: UserAction
  readonly pictures: PictureUploads
  readonly #route: Route
  readonly #form: PictureForm

  constructor(route: Route, form: PictureForm, options: PictureFormOptions) {
    super({ viewState: 'idle', ...options })
    this.#route = route
    this.#form = form
    this.submitting = new UserAction(this, {
      fallback: form.failed,
      afterClose: 'keepQuiet',
      log: `${form.name}提交异常`,
      tell: (error, fallback) => AppToast.show(resolveErrorMessage(error, fallback)),
    })
    this.pictures = new PictureUploads({
      ...options,
      scene: form.scene,
      maxCount: form.maxPictures,
      name: `${form.name}图片`,
      pickingFailed: '选择图片失败',
      uploadFailed: () => '图片上传失败，请重试',
    })
  }

  /** The first thing that is wrong, as the user reads it. */
  protected abstract get fault(): string | undefined
  protected abstract send(): Promise<Answer>

  /** Nothing can be changed meanwhile. */
  get isWorking(): boolean {
    return this.submitting.isRunning || this.pictures.isUploading
  }

  addPictures = (): Promise<void> => this.pictures.add(this.#route)

  submit = async (): Promise<void> => {
    if (!this.isAlive || this.isWorking) return
    const { fault } = this
    if (fault) return AppToast.show(fault)
    await this.submitting.run(async () => {
      const answer = await this.send()
      if (!this.isAlive) return
      this.#route.close(answer)
      AppToast.show(this.#form.done)
    })
  }
}
