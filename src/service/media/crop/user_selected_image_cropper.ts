/*
 * Takes a picked file through validation and the crop page, and gives back the asset to upload.
 * Validation comes first, so a file that isn't a picture never opens the page. The start, the end
 * and any failure are logged under one trace id, which also goes to the crop page. Both steps can
 * be replaced through the constructor.
 */
import { logLine, stopwatch } from '../../../lib_base/log/log_line'
import { logger } from '../../../lib_base/log/x_log'
import { openPage } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { nextMicros } from '../../../platform/clock/clock'
import {
  type CommonImageCropArgs,
  type CommonImageCropResult,
  type LocalImageAsset,
  UploadCropScene,
} from './crop_records'
import { validateImageFile } from './image_file_validator'

export interface CropperSteps {
  readonly validate: (path: string) => Promise<void>
  readonly openCropPage: typeof openCropPage
}

/** Lets the user crop a picture that he picked. */
export class UserSelectedImageCropper {
  static readonly instance = new UserSelectedImageCropper()
  readonly #steps: CropperSteps

  /**
   * The given steps are spread last and replace the defaults one by one, so a test can swap a
   * single step.
   */
  constructor(steps: Partial<CropperSteps> = {}) {
    this.#steps = { validate: validateImageFile, openCropPage, ...steps }
  }

  /**
   * Nothing when the user backs out, or the page that asked closes meanwhile. What goes wrong is thrown with a text for
   * the user. The result may be the picked file itself, when there was nothing to crop.
   */
  async cropSelectedImage(
    page: Route | undefined,
    selectedPath: string,
    scene: UploadCropScene,
  ): Promise<LocalImageAsset | undefined> {
    const sourcePath = selectedPath.trim()
    // A blank path counts as nothing picked: it ends quietly, with no log line and no error.
    if (sourcePath === '') return undefined
    const elapsedMs = stopwatch()
    const traceId = `${UploadCropScene[scene]}_${nextMicros()}`
    const trail = { traceId, scene: UploadCropScene[scene], sourcePath }
    logger.info(logLine('user selected image crop started', trail))
    try {
      await this.#steps.validate(sourcePath)
      logger.info(logLine('user selected image validate finished', { ...trail, elapsedMs: elapsedMs() }))
      // Validation takes time, and the page may have closed meanwhile. A missing page isn't caught
      // here; it goes on to `openCropPage`, which throws.
      if (page && !page.isOpen) return undefined
      // Undefined when the user leaves without a result; the log then says 'canceled' and the
      // caller gets undefined.
      const result = await this.#steps.openCropPage(page, { sourcePath, scene, traceId })
      logger.info(
        logLine('user selected image crop finished', {
          ...trail,
          outputPath: result?.outputPath ?? '',
          didCrop: result?.didCrop ?? false,
          didEditImage: result?.didEditImage ?? false,
          reusedSourcePath: result?.reusedSourcePath ?? false,
          outputSourceKind: result?.asset.kind ?? '',
          status: result ? 'completed' : 'canceled',
          totalElapsedMs: elapsedMs(),
        }),
      )
      return result?.asset
    } catch (error) {
      const failed = logLine('user selected image crop failed', { ...trail, totalElapsedMs: elapsedMs() })
      logger.warning(`${failed}, ${error instanceof Error ? error.stack : error}`)
      // The same error goes on, so its message can still be shown to the user; this block just
      // adds the log line.
      throw error
    }
  }
}

async function openCropPage(
  page: Route | undefined,
  args: CommonImageCropArgs,
): Promise<CommonImageCropResult | undefined> {
  // `page` is needed as proof that there is a page to come from; `openPage` itself gets just the
  // route and the arguments.
  if (!page) throw new Error('裁剪页面需要上下文')
  return openPage('/common/image-crop', args)
}
