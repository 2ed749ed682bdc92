/*
 * Shows uploaded pictures as tiles that open in the preview, either just to look at or as part of
 * a form. `PicturePicker` builds on `UploadedPictures`: it feeds it the addresses held by its
 * `uploads`, sends removals back there and puts the tile for adding behind the pictures as a
 * child. Opening and removing both go by a picture's index in `urls`, so the tiles have to stay in
 * the order of that list.
 */
import type { ComponentChildren } from 'preact'
import type { PictureUploads } from '../../../logic/common/pictures/picture_uploads'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { LineIcon } from '../icons/line_icon'
import { HomeNetworkImage } from '../images/home_network_image'
import { CommonPreviewSourceHero } from '../preview/common_preview_source_hero'
import { AddPhotoTile } from './photo_grid'
import css from './uploaded_pictures.module.css'

interface UploadedPicturesProps {
  /**
   * An address is also the key of its tile, so none may occur twice. It lets the remaining tiles
   * keep their elements when one before them is taken out.
   */
  readonly urls: readonly string[]
  /** Followed by a picture's place. */
  readonly keyPrefix: string
  /**
   * Followed by a picture's place. `keyPrefix` stands in for it when it is left out. Lists shown
   * together need different ones, or their hero tags would coincide.
   */
  readonly heroPrefix?: string
  /** Followed by a picture's address: what shows it in full. */
  readonly previewKeyPrefix?: string
  /** Lets the user take one out. */
  readonly onRemove?: (index: number) => void
  /** Followed by a picture's address. */
  readonly removeKeyPrefix?: string
  /** What stands after the pictures. */
  readonly children?: ComponentChildren
}

/** Pictures that prove something. A tap shows them in full. */
export const UploadedPictures = (props: UploadedPicturesProps) => {
  const { urls, keyPrefix, heroPrefix = keyPrefix, previewKeyPrefix, onRemove } = props
  // The whole list goes along with the index, not just the tapped picture. The tag has to be built
  // exactly as for the hero around the tile: with the prefix `report_preview_`, the third picture
  // has `report_preview_2` in both places.
  const open = (index: number) =>
    openNetworkImages(urls, { index, heroTag: `${heroPrefix}${index}`, heroBorderRadius: 10 })
  return (
    <div class={css.pictures}>
      {urls.map((url, index) => (
        <div key={url} class={css.picture} data-key={`${keyPrefix}${index}`}>
          <CommonPreviewSourceHero heroTag={`${heroPrefix}${index}`}>
            <button
              type="button"
              aria-label={`凭证${index + 1}`}
              data-key={previewKeyPrefix && `${previewKeyPrefix}${url}`}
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

/**
 * `onRemove` isn't among the properties taken over, because the picker supplies it itself from
 * `uploads`.
 */
interface PicturePickerProps
  extends Pick<UploadedPicturesProps, 'keyPrefix' | 'heroPrefix' | 'previewKeyPrefix' | 'removeKeyPrefix'> {
  /**
   * Its `hasRoom` decides whether the tile for adding is there at all, and its `isUploading`
   * whether that tile is busy and disabled.
   */
  readonly uploads: PictureUploads
  readonly addKey: string
  readonly onAdd: () => void
}

/** The pictures of a form, with a button for more. */
export const PicturePicker = ({ uploads, addKey, onAdd, ...keys }: PicturePickerProps) => (
  <UploadedPictures {...keys} urls={uploads.urls} onRemove={(index) => uploads.removeAt(index)}>
    {uploads.hasRoom && (
      <AddPhotoTile label="添加凭证" isBusy={uploads.isUploading} dataKey={addKey} onTap={onAdd} />
    )}
  </UploadedPictures>
)
