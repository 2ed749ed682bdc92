import { logLine, stopwatch } from '../../lib_base/log/log_line'
import { logger } from '../../lib_base/log/x_log'
import { fileStore } from '../../platform/files/browser_file_store'
import { editPicture, editPictureInPage } from '../../platform/image_edit/image_edit'
import { fitWithin, type PictureSize } from '../../platform/image_edit/picture_edit'
import { sizeOfPicture } from '../../platform/image_edit/picture_size'

export interface RecursiveImageCompressAttempt {
  /** In pixels. */
  readonly longestSide: number
  /** From 0 to 100. */
  readonly quality: number
}

export interface RecursiveImageCompressRecipe {
  /** For the log. What comes out is a JPEG. */
  readonly outputExtension: string
  readonly attempts: readonly RecursiveImageCompressAttempt[]
}

export interface RecursiveImageCompressResult {
  readonly image: Blob
  /** 1 when the first attempt was small enough. */
  readonly attemptCount: number
}

/** Encodes a picture anew, in its own shape and no smaller than the target. Nothing when it can't. */
type CompressWithFile = (path: string, target: PictureSize, quality: number) => Promise<Blob | undefined>

export interface RecursiveImageCompressOptions {
  readonly path: string
  readonly recipe: RecursiveImageCompressRecipe
  readonly targetBytes: number
  readonly oversizeErrorMessage: string
  readonly processingErrorMessage: string
  readonly imageSize?: PictureSize
  readonly compressWithFile?: CompressWithFile
}

export class RecursiveImageCompressUtil {
  /** Makes the picture smaller, attempt by attempt, until it fits. Each starts from the file itself. */
  static async compressFileRecursively(
    options: RecursiveImageCompressOptions,
  ): Promise<RecursiveImageCompressResult> {
    const { path, recipe, targetBytes } = options
    const elapsedMs = stopwatch()
    const outputExt = recipe.outputExtension
    try {
      const result = await firstThatFits(options)
      const { attemptCount, image } = result
      const facts = { path, targetBytes, attemptCount, outputBytes: image.size, outputExt }
      logger.info(logLine('recursive image compress finished', { ...facts, totalElapsedMs: elapsedMs() }))
      return result
    } catch (error) {
      const facts = { path, targetBytes, attemptLimit: recipe.attempts.length, outputExt }
      const line = logLine('recursive image compress failed', { ...facts, totalElapsedMs: elapsedMs() })
      logger.warning(`${line}, ${error}\n${error instanceof Error ? error.stack : ''}`)
      throw error
    }
  }
}

async function firstThatFits(options: RecursiveImageCompressOptions): Promise<RecursiveImageCompressResult> {
  const { path, recipe, targetBytes, imageSize, compressWithFile = encodeSmaller } = options
  for (const [index, { longestSide, quality }] of recipe.attempts.entries()) {
    const elapsedMs = stopwatch()
    const target = targetSize(imageSize, longestSide)
    const image = await compressWithFile(path, target, quality)
    if (!image || image.size === 0) throw new Error(options.processingErrorMessage)
    logger.info(
      logLine(`recursive image compress attempt=${index + 1}`, {
        path,
        target: `${target.width}x${target.height}`,
        quality,
        bytes: image.size,
        outputExt: recipe.outputExtension,
        elapsedMs: elapsedMs(),
      }),
    )
    if (image.size <= targetBytes) return { image, attemptCount: index + 1 }
  }
  throw new Error(options.oversizeErrorMessage)
}

const targetSize = (size: PictureSize | undefined, longestSide: number): PictureSize =>
  size && size.width > 0 && size.height > 0
    ? fitWithin(size, longestSide)
    : { width: longestSide, height: longestSide }

const encodeSmaller: CompressWithFile = async (path, target, quality) => {
  const file = await fileStore.read(path)
  if (!file) return undefined
  const { width, height } = await sizeOfPicture(file)
  const factor = Math.max(1, Math.min(width / target.width, height / target.height))
  const size = { width: Math.round(width / factor), height: Math.round(height / factor) }
  return (await editPicture(file, { size, quality })) ?? editPictureInPage(file, { size, quality })
}
