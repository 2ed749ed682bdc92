import type { Route } from '../../lib_base/routers/route'
import { toBase64 } from '../../lib_base/util/base64'
import { fileStore } from '../../platform/files/browser_file_store'
import { RecursiveImageCompressUtil } from '../../service/image/recursive_image_compress_util'
import type { AppMediaPickerService } from '../../service/media/picker/app_media_picker_service'

const sizeLimit = 900 * 1024

export interface SelectedWithdrawIdentityImage {
  readonly path: string
  readonly base64Data: string
  readonly compressed: boolean
}

export interface WithdrawIdentityImageParts {
  readonly picker: Pick<AppMediaPickerService, 'pickSingleImage'>
  readonly read?: (path: string) => Promise<Blob | undefined>
  readonly compress?: typeof RecursiveImageCompressUtil.compressFileRecursively
}

/** A photo of one side of the identity card, small enough to be sent. Nothing when none is picked. */
export async function pickWithdrawIdentityImage(
  page: Route | undefined,
  {
    picker,
    read = fileStore.read,
    compress = RecursiveImageCompressUtil.compressFileRecursively,
  }: WithdrawIdentityImageParts,
): Promise<SelectedWithdrawIdentityImage | undefined> {
  const picked = await picker.pickSingleImage({ page, scene: 'withdrawIdentity', confirmLabel: '完成' })
  const path = picked?.path.trim()
  if (!path) return undefined
  const file = await read(path)
  if (!file) throw new Error('图片读取失败，请重新选择')
  if (file.size <= sizeLimit) return { path, base64Data: await toBase64(file), compressed: false }
  const { image } = await compress({
    path,
    recipe: {
      outputExtension: 'jpg',
      attempts: [
        { longestSide: 1600, quality: 92 },
        { longestSide: 1280, quality: 86 },
        { longestSide: 1080, quality: 80 },
        { longestSide: 900, quality: 74 },
      ],
    },
    targetBytes: sizeLimit,
    oversizeErrorMessage: '身份证照片压缩后仍然过大，请重新选择',
    processingErrorMessage: '身份证照片处理失败，请重新选择',
  })
  return { path, base64Data: await toBase64(image), compressed: true }
}
