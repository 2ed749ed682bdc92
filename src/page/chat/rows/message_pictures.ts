import { ImageUtils } from '../../../lib_base/image/image_utils'
import type { ImageSource } from '../../../lib_base/util/image_source'
import type { ImChatMessageVm } from '../../../model/im/im_view_models'
import { fileStore } from '../../../platform/files/browser_file_store'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openCommonImagePreview } from '../../../service/media/preview/open_common_image_preview'

/** The small copy that came with the message. */
export function thumbnailOf({ thumbnailBase64 }: ImChatMessageVm): ImageSource | undefined {
  const encoded = thumbnailBase64.slice(thumbnailBase64.indexOf(',') + 1).trim()
  return ImageUtils.resolveImageProvider(`data:image/jpeg;base64,${encoded}`)
}

/** The picture's file on this device. It may be gone. */
export function localPicture({ localPath }: ImChatMessageVm): { kind: 'file'; path: string } | undefined {
  const path = localPath.trim().replace(/^file:\/\//, '')
  return path === '' ? undefined : { kind: 'file', path }
}

export const heroTagOf = ({ stableKey }: ImChatMessageVm): string => `chat_image_preview_${stableKey}`

export const pictureRadius = 10

/** Shows a message's picture in full, among the others of its chat. */
export async function openPictures(tapped: ImChatMessageVm, all: readonly ImChatMessageVm[]): Promise<void> {
  const items = await Promise.all(
    all.map((message) => previewOf(message, message.stableKey === tapped.stableKey)),
  )
  const shown = items.filter((item) => item !== undefined)
  const initialIndex = Math.max(
    0,
    shown.findIndex((item) => item.heroTag !== undefined),
  )
  await openCommonImagePreview(shown, { initialIndex })
}

async function previewOf(
  message: ImChatMessageVm,
  flies: boolean,
): Promise<CommonPreviewImageItem | undefined> {
  const hero = flies ? { heroTag: heroTagOf(message), heroBorderRadius: pictureRadius } : {}
  const local = localPicture(message)
  if (local && (await fileStore.read(local.path).catch(() => undefined)))
    return new CommonPreviewImageItem({ sourceType: 'file', path: local.path, ...hero })
  const path = message.mediaUrl.trim()
  return path === '' ? undefined : new CommonPreviewImageItem({ sourceType: 'network', path, ...hero })
}
