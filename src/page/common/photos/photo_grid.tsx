import type { ComponentChild } from 'preact'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { Sortable } from '../../../lib_base/widgets/sortable/sortable'
import { cameraPath, LineIcon } from '../icons/line_icon'
import { HomeImagePlaceholder } from '../images/home_image_placeholder'
import { CommonPreviewSourceHero } from '../preview/common_preview_source_hero'
import css from './photo_grid.module.css'

interface PhotoGridProps {
  readonly class?: string
  /** Nothing can be dragged. */
  readonly disabled: boolean
  readonly onSort: (from: number, to: number) => void
  /** `PhotoTile`s and, at the end, an `AddPhotoTile`. */
  readonly children: ComponentChild
}

/** Photos that the user has chosen, three in a row. A long press lifts one to another's place. */
export const PhotoGrid = (props: PhotoGridProps) => (
  <Sortable layout="grid" {...props} class={`${css.grid} ${props.class ?? ''}`} />
)

interface PhotoTileProps {
  readonly dataKey: string
  readonly label: string
  /** Its place among those that can be dragged. */
  readonly place?: number
  /** The photo flies from here when it is opened. */
  readonly heroTag?: string
  readonly previewKey?: string
  readonly onTap: () => void
  readonly removeKey?: string
  /** With it the tile has a button that takes the photo out. */
  readonly onRemove?: () => void
  /** Over the photo's corner. */
  readonly badge?: ComponentChild
  readonly children: ComponentChild
}

export const PhotoTile = (props: PhotoTileProps) => (
  <div class={css.tile} data-sort={props.place} data-key={props.dataKey}>
    <CommonPreviewSourceHero heroTag={props.heroTag}>
      <button
        type="button"
        class={css.picture}
        aria-label={props.label}
        data-key={props.previewKey}
        onClick={() => props.onTap()}
      >
        {props.children}
      </button>
    </CommonPreviewSourceHero>
    {props.badge}
    {props.onRemove && <RemoveMediaButton dataKey={props.removeKey} onTap={props.onRemove} />}
  </div>
)

interface RemoveMediaButtonProps {
  readonly dataKey?: string
  readonly onTap: () => void
}

/** Sits on the upper right corner of a photo or a video. */
export const RemoveMediaButton = ({ dataKey, onTap }: RemoveMediaButtonProps) => (
  <button type="button" class={css.remove} aria-label="删除" data-key={dataKey} onClick={() => onTap()}>
    <LineIcon path="m8 8 8 8m0-8-8 8" size={20} />
  </button>
)

interface AddPhotoTileProps {
  readonly dataKey: string
  readonly label: string
  readonly isBusy?: boolean
  readonly badge?: ComponentChild
  readonly onTap: () => void
}

export const AddPhotoTile = ({ dataKey, label, isBusy = false, badge, onTap }: AddPhotoTileProps) => (
  <div class={css.tile}>
    <button
      type="button"
      class={`${css.picture} ${css.add}`}
      aria-label={label}
      aria-busy={isBusy}
      disabled={isBusy}
      data-ink=""
      data-key={dataKey}
      onClick={() => onTap()}
    >
      {isBusy ? <Spinner size={22} /> : <LineIcon path={cameraPath} size={30} />}
    </button>
    {badge}
  </div>
)

/** A photo on this device that fills its place. */
export const LocalPhoto = ({ path }: { readonly path: string }) => (
  <SourceImage
    source={{ kind: 'file', path }}
    width="100%"
    height="100%"
    fit="cover"
    errorBuilder={() => <HomeImagePlaceholder style="neutral" />}
  />
)
