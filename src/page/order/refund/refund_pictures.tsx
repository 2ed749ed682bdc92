/*
 * Lays out a row of pictures, each of which opens the full-size preview at its own place in the
 * list. With onRemove, every picture also gets a button to take it out. The caller owns the list:
 * a removal is only reported by index, and the picture goes once new urls are passed in.
 */
import type { ComponentChildren } from 'preact'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { LineIcon } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import css from './refund_pictures.module.css'

interface RefundPicturesProps {
  /**
   * Each url is also its tile's key, so the list must not hold the same one twice.
   */
  readonly urls: readonly string[]
  /** Followed by a picture's place. */
  readonly keyPrefix: string
  /** Lets the user take one out. */
  readonly onRemove?: (index: number) => void
  /**
   * Needed whenever onRemove is given. It is followed by the url, not by the place.
   */
  readonly removeKeyPrefix?: string
  /** What stands after the pictures. */
  readonly children?: ComponentChildren
}

/** Pictures that speak for or against a refund. A tap shows them in full. */
export const RefundPictures = (props: RefundPicturesProps) => {
  const { urls, keyPrefix, onRemove } = props
  // The heroTag must equal the one on the tapped tile, or the preview can't be matched to its
  // source. With the prefix pic_, the second picture has pic_1 in both places.
  const open = (index: number) =>
    openNetworkImages(urls, { index, heroTag: `${keyPrefix}${index}`, heroBorderRadius: 10 })
  // Tags follow the place and keys the url: after the first of three is removed, the other two
  // keep their elements but move to tags 0 and 1.
  return (
    <div class={css.pictures}>
      {urls.map((url, index) => (
        <div key={url} class={css.picture}>
          <CommonPreviewSourceHero heroTag={`${keyPrefix}${index}`}>
            <button
              type="button"
              aria-label={`凭证${index + 1}`}
              data-key={`${keyPrefix}${index}`}
              onClick={() => void open(index)}
            >
              <HomeNetworkImage
                url={url}
                width="100%"
                height="100%"
                borderRadius={10}
                placeholderStyle="post"
              />
            </button>
          </CommonPreviewSourceHero>
          {onRemove && (
            <button
              type="button"
              class={css.remove}
              aria-label="删除"
              data-key={`${props.removeKeyPrefix}${url}`}
              onClick={() => onRemove(index)}
            >
              <LineIcon path="m8 8 8 8m0-8-8 8" size={22} />
            </button>
          )}
        </div>
      ))}
      {props.children}
    </div>
  )
}
