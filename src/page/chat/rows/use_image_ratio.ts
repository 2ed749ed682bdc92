import { useLayoutEffect, useState } from 'preact/hooks'
import { ImageUtils } from '../../../lib_base/image/image_utils'
import type { ImChatMessageVm } from '../../../model/im/im_view_models'
import { sizeAt } from '../../../platform/image_edit/picture_size'
import { localPicture, thumbnailOf } from './message_pictures'

/** Ratios read from pictures, by message key: rows keep their height when a chat is opened again. */
const ratios = new Map<string, number>()

/** Width to height of a message's picture. A likely one stands in until it is known. */
export function useImageRatio(message: ImChatMessageVm): number {
  const { mediaWidth = 0, mediaHeight = 0, messageType, stableKey } = message
  const [, setRead] = useState<number>()
  const known = mediaWidth >= 1 && mediaHeight >= 1 ? mediaWidth / mediaHeight : ratios.get(stableKey)
  useLayoutEffect(() => {
    if (known !== undefined) return
    let isCurrent = true
    readRatio(message).then((ratio) => {
      if (ratio === undefined) return
      ratios.set(stableKey, ratio)
      if (isCurrent) setRead(ratio)
    })
    return () => {
      isCurrent = false
    }
  }, [message])
  return known ?? (messageType === 'gif' ? 1 : 0.75)
}

async function readRatio(message: ImChatMessageVm): Promise<number | undefined> {
  for (const source of [thumbnailOf(message), localPicture(message)]) {
    if (!source) continue
    try {
      const { src, release } = await ImageUtils.open(source)
      const { width, height } = await sizeAt(src).finally(release)
      if (width >= 1 && height >= 1) return width / height
    } catch {
      // A source that can't be read is passed over: the next one may do.
    }
  }
  return undefined
}
