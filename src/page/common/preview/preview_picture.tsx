/*
 * Draws one preview item as a stack: the small copy first if there is one, then the full picture
 * or a failure notice. The page learns the picture's size from the load itself, and a spinner
 * fills the wait only when no small copy does.
 */
import { useState } from 'preact/hooks'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import type { PictureSize } from '../../../platform/image_edit/picture_edit'
import type { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import css from './common_image_preview_page.module.css'

interface PreviewPictureProps {
  readonly item: CommonPreviewImageItem
  /** The address of a small copy that is there already. */
  readonly placeholder?: string
  /**
   * Gets the natural pixels of the loaded file and not the size it is drawn at: a file of 1200 by
   * 800 gives { width: 1200, height: 800 }.
   */
  readonly onSize: (size: PictureSize) => void
}

/** One picture, as large as its page lets it be. */
export function PreviewPicture({ item, placeholder, onSize }: PreviewPictureProps) {
  const [isLoaded, setLoaded] = useState(false)
  const source = item.imageSource
  return (
    <>
      {placeholder && <img class={css.image} src={placeholder} alt="" />}
      {source ? (
        <SourceImage
          source={source}
          class={css.image}
          fadeInMs={0}
          errorBuilder={LoadFailed}
          onLoaded={({ naturalWidth: width, naturalHeight: height }) => {
            onSize({ width, height })
            setLoaded(true)
          }}
        />
      ) : (
        <LoadFailed />
      )}
      {!isLoaded && !placeholder && (
        <div class={css.loading}>
          <Spinner size={28} stroke={2.6} />
        </div>
      )}
    </>
  )
}

/**
 * Serves both ways to fail: an item that has no source at all, and a source whose load ends in an
 * error.
 */
const LoadFailed = () => (
  <div class={css.failed} data-key="common_image_preview_load_failed">
    <svg width="44" height="44" viewBox="0 0 44 44" aria-hidden="true">
      <path d="M24 9h13v26H7V9h9m-9 21 9-9 6 6m4-1 3-3 8 8M20 5l4 7-5 5 4 6" />
    </svg>
    图片加载失败
  </div>
)
