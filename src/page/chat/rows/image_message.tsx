import { useState } from 'preact/hooks'
import { px } from '../../../lib_base/ext/px'
import { ImageUtils } from '../../../lib_base/image/image_utils'
import type { ImageSource } from '../../../lib_base/util/image_source'
import { LoadAssetImage, SourceImage } from '../../../lib_base/widgets/basic/load_image'
import type { ImChatMessageVm } from '../../../model/im/im_view_models'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import type { MessageProps } from './chat_message_bubble'
import { imageBubbleSize } from './image_bubble_size'
import css from './image_message.module.css'
import { heroTagOf, localPicture, openPictures, pictureRadius, thumbnailOf } from './message_pictures'
import { useImageRatio } from './use_image_ratio'

/** A picture or GIF. Its place has the right shape before it is there. */
export function ImageMessage({ chat, message }: MessageProps) {
  const ratio = useImageRatio(message)
  const { width, height } = imageBubbleSize(ratio)
  // A picture that is too wide or too tall for its place stands whole on a card.
  const shown = { width: Math.min(width, height * ratio), height: Math.min(height, width / ratio) }
  return (
    <button
      type="button"
      aria-label="查看图片"
      data-key={`chat_message_image_tap_${message.stableKey}`}
      onClick={() => void openPictures(message, chat.messages.imagePreviewMessages)}
    >
      <span
        class={css.image}
        data-key={`chat_message_image_${message.stableKey}`}
        style={{ width: px(width), height: px(height), borderRadius: px(pictureRadius) }}
      >
        <CommonPreviewSourceHero heroTag={heroTagOf(message)}>
          <span class={css.shown} style={{ width: px(shown.width), height: px(shown.height) }}>
            <Picture message={message} />
          </span>
        </CommonPreviewSourceHero>
      </span>
    </button>
  )
}

/** The picture itself, from this device or else from the network. Its thumbnail is there until it is. */
function Picture({ message }: { message: ImChatMessageVm }) {
  const { mediaUrl, stableKey } = message
  const [isLoaded, setLoaded] = useState(false)
  const thumbnail = thumbnailOf(message)
  const local = localPicture(message)
  const remote = ImageUtils.resolveImageProvider(mediaUrl)
  const keyOf = (kind: string) => `chat_message_image_${kind}_${stableKey}`
  const original = {
    class: css.picture,
    fadeInMs: 0,
    useOldImageOnUrlChange: true,
    onLoaded: () => setLoaded(true),
  }

  const gone = () => (
    <LoadAssetImage
      url="assets/chat/figma_chat_photo.webp"
      class={css.picture}
      fit="cover"
      dataKey={keyOf('asset')}
    />
  )
  const small = (source: ImageSource) => (
    <SourceImage
      source={source}
      class={css.picture}
      fadeInMs={0}
      dataKey={keyOf('memory')}
      errorBuilder={gone}
    />
  )
  const fallback = () => (thumbnail ? small(thumbnail) : gone())
  const fromNetwork = () =>
    remote ? (
      <SourceImage {...original} source={remote} dataKey={keyOf('network')} errorBuilder={fallback} />
    ) : (
      fallback()
    )
  return (
    <>
      {!isLoaded && (thumbnail ? small(thumbnail) : <span class={css.waiting} />)}
      {local ? (
        <SourceImage {...original} source={local} dataKey={keyOf('file')} errorBuilder={fromNetwork} />
      ) : (
        fromNetwork()
      )}
    </>
  )
}
