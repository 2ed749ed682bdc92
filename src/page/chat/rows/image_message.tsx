import { useState } from 'preact/hooks'
import { px } from '../../../lib_base/ext/px'
import { ImageUtils } from '../../../lib_base/image/image_utils'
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
  const { width, height } = imageBubbleSize(useImageRatio(message))
  return (
    <CommonPreviewSourceHero heroTag={heroTagOf(message)}>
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
          <Picture message={message} />
        </span>
      </button>
    </CommonPreviewSourceHero>
  )
}

/** The picture itself, from this device or else from the network. Its thumbnail is there until it is. */
function Picture({ message }: { message: ImChatMessageVm }) {
  const { stableKey } = message
  const [isLoaded, setLoaded] = useState(false)
  const thumbnail = thumbnailOf(message)
  const local = localPicture(message)
  const remote = ImageUtils.resolveImageProvider(message.mediaUrl)
  const original = {
    class: css.picture,
    fadeInMs: 0,
    useOldImageOnUrlChange: true,
    onLoaded: () => setLoaded(true),
  }
  const small = () =>
    thumbnail ? (
      <SourceImage
        source={thumbnail}
        class={css.picture}
        fadeInMs={0}
        dataKey={`chat_message_image_memory_${stableKey}`}
        errorBuilder={nothing}
      />
    ) : (
      nothing()
    )
  const nothing = () => (
    <LoadAssetImage
      url="assets/chat/figma_chat_photo.webp"
      class={css.picture}
      dataKey={`chat_message_image_asset_${stableKey}`}
    />
  )
  const fromNetwork = () =>
    remote ? (
      <SourceImage
        {...original}
        source={remote}
        dataKey={`chat_message_image_network_${stableKey}`}
        errorBuilder={small}
      />
    ) : (
      small()
    )
  return (
    <>
      {!isLoaded && (thumbnail ? small() : <span class={css.waiting} />)}
      {local ? (
        <SourceImage
          {...original}
          source={local}
          dataKey={`chat_message_image_file_${stableKey}`}
          errorBuilder={fromNetwork}
        />
      ) : (
        fromNetwork()
      )}
    </>
  )
}
