/*
 * Cuts the framed part out of the full photo and writes it to a temporary JPEG path. The frame
 * comes in pixels of the smaller copy, so it is first scaled to the source, then the output size
 * is limited, and `encode` makes the picture with one of two editors. A frame that covers the
 * whole copy skips all this and gives back the source path. The steps are logged with the trace
 * id, so that one export can be followed.
 */
import { logLine, stopwatch } from '../../../lib_base/log/log_line'
import { logger } from '../../../lib_base/log/x_log'
import { nextMicros } from '../../../platform/clock/clock'
import { fileStore } from '../../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../../platform/files/file_store'
import { editPicture, editPictureInPage } from '../../../platform/image_edit/image_edit'
import { fitWithin, type PictureArea, type PictureEdit } from '../../../platform/image_edit/picture_edit'
import type { CommonImageCropResult } from './crop_records'
import type { EditedPicture } from './edited_picture'

export interface CropExport {
  readonly picture: EditedPicture
  /** What the frame holds, in pixels of the copy that the user moves. */
  readonly area: PictureArea
  /** The longest side of the result; 0 for no limit. */
  readonly maxOutputSide: number
  /**
   * Where `picture.source` came from. It is returned as the output when nothing is cropped and
   * otherwise just logged; the pixels come from `picture`.
   */
  readonly sourcePath: string
  readonly traceId: string
}

export interface CropExportTools {
  readonly files: Pick<FileStore, 'write'>
  readonly edit: (picture: Blob, edit: PictureEdit) => Promise<Blob | undefined>
  /** Takes over when `edit` gives nothing. */
  readonly editInPage: (picture: Blob, edit: PictureEdit) => Promise<Blob>
}

const browserTools: CropExportTools = {
  files: fileStore,
  edit: editPicture,
  editInPage: editPictureInPage,
}

const quality = 88
const failure = '图片裁剪失败，请重新选择'

/** Writes what the frame holds to a temporary file. When that is all of the picture, it stays the file it is. */
export async function exportCroppedImage(
  { picture, area: shownArea, maxOutputSide, sourcePath, traceId }: CropExport,
  tools: CropExportTools = browserTools,
): Promise<CommonImageCropResult> {
  const elapsedMs = stopwatch()
  const trail = { traceId, sourcePath }
  const { width, height } = picture.shownSize
  const rawBytes = picture.source.size
  log('export started', { ...trail, editorImage: `${width}x${height}`, rawBytes, maxOutputSide, quality })
  // Less than one pixel short on both sides still counts as the whole picture: for a copy of 1000
  // × 750, a frame of 1000 × 749.9999 passes. Without this margin, fractions left by moving the
  // frame would encode the photo again for nothing.
  if (shownArea.width > width - 1 && shownArea.height > height - 1) {
    log('export skipped', { ...trail, reason: 'no_edit_action', totalElapsedMs: elapsedMs() })
    return resultAt(sourcePath, { reusedSourcePath: true })
  }

  const area = areaInSource(shownArea, picture)
  const whole = { width: Math.round(area.width), height: Math.round(area.height) }
  // Checked after rounding: a side of 0.4 source pixels becomes 0, and no picture can be made of
  // that.
  if (whole.width < 1 || whole.height < 1) throw new Error(failure)
  // `area` says what to cut in source pixels, `size` how large to draw it. An area of 3200 × 2400
  // with a limit of 1280 gives 1280 × 960.
  const size = maxOutputSide > 0 ? fitWithin(whole, maxOutputSide) : whole
  const { cropped, encodeMode } = await encode(picture.source, { area, size, quality }, traceId, tools)
  const outputPath = `${temporaryDirectory}/selected_crop_${nextMicros()}.jpg`
  // Awaited before the path is returned, so a caller never gets a path whose file is still being
  // written.
  await tools.files.write(outputPath, cropped)
  const cropRect = `${Math.round(area.left)},${Math.round(area.top)},${whole.width}x${whole.height}`
  const outputBytes = cropped.size
  log('export finished', {
    ...trail,
    outputPath,
    outputBytes,
    encodeMode,
    cropRect,
    totalElapsedMs: elapsedMs(),
  })
  return resultAt(outputPath, { reusedSourcePath: false })
}

/**
 * Each axis has its own factor, so the result holds even when the copy's proportions differ
 * slightly from the source's. With a source 4000 wide and a copy 1000 wide, left 100 becomes 400.
 */
function areaInSource(area: PictureArea, { shownSize, sourceSize }: EditedPicture): PictureArea {
  const x = sourceSize.width / shownSize.width
  const y = sourceSize.height / shownSize.height
  return { left: area.left * x, top: area.top * y, width: area.width * x, height: area.height * y }
}

/**
 * Tries `edit` first and `editInPage` when that gives undefined or an empty Blob. `edit` has to
 * report failure that way: an error it throws goes straight to the caller, without the second try.
 */
async function encode(
  source: Blob,
  edit: PictureEdit,
  traceId: string,
  tools: CropExportTools,
): Promise<{ readonly cropped: Blob; readonly encodeMode: 'native' | 'page' }> {
  const elapsedMs = stopwatch()
  const cropped = await tools.edit(source, edit)
  if (cropped && cropped.size > 0) {
    log('native edit finished', { traceId, outputBytes: cropped.size, elapsedMs: elapsedMs() })
    return { cropped, encodeMode: 'native' }
  }
  logger.warning(
    `${logLine('common image crop native edit failed', { traceId, elapsedMs: elapsedMs() })}, 原生裁剪返回空结果`,
  )
  log('native edit fallback', { traceId, target: 'page' })
  try {
    return { cropped: await tools.editInPage(source, edit), encodeMode: 'page' }
  } catch (cause) {
    // Replaces the editor's message with the text for the user, and keeps the original error as
    // the cause.
    throw new Error(failure, { cause })
  }
}

/**
 * The crop flags are the reverse of `reusedSourcePath`, so they can't contradict each other.
 */
function resultAt(
  outputPath: string,
  { reusedSourcePath }: { reusedSourcePath: boolean },
): CommonImageCropResult {
  return {
    outputPath,
    asset: { sourcePath: outputPath, kind: 'galleryCropResult' },
    didCrop: !reusedSourcePath,
    didEditImage: !reusedSourcePath,
    reusedSourcePath,
  }
}

const log = (what: string, fields: Readonly<Record<string, unknown>>) =>
  logger.info(logLine(`common image crop ${what}`, fields))
