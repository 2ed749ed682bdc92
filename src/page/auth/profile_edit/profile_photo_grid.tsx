/*
 * Draws the user's pictures as one grid in which the first item is the avatar and the rest are the
 * album. Tiles, removal and preview all count positions in the same photos.items, avatar included,
 * so an index must never be taken from the album alone. Avatar and album are reviewed separately,
 * and each review turns its own action, replacing or adding, into a toast.
 */
import type { Route } from '../../../lib_base/routers/route'
import type { ProfileEditLogic } from '../../../logic/auth/profile_edit/profile_edit_logic'
import type { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import { openCommonImagePreview } from '../../../service/media/preview/open_common_image_preview'
import { EditablePicture, previewOf } from '../../common/photos/editable_picture'
import { AddPhotoTile, PhotoGrid, PhotoTile } from '../../common/photos/photo_grid'
import css from './profile_photo_grid.module.css'

interface Props {
  readonly logic: ProfileEditLogic
  readonly route: Route
}

/** The avatar, which keeps its place, the album, whose photos can be dragged, and the way to more. */
export function ProfilePhotoGrid({ logic, route }: Props) {
  const { photos, currentUser } = logic
  const { isAvatarReviewPending, isPhotoReviewPending } = currentUser
  // An empty list leaves avatar undefined and album empty, so neither kind of tile is drawn and
  // only the tile for adding can remain.
  const [avatar, ...album] = photos.items
  const replaceAvatar = () => {
    if (isAvatarReviewPending) logic.showProfileReviewPendingToast('头像')
    else void photos.replaceAvatarPhoto(route)
  }
  // Only the album's review matters here: an avatar in review does not stop new photos from being
  // added.
  const addPhotos = () => {
    if (isPhotoReviewPending) logic.showProfileReviewPendingToast('相册')
    else void photos.addPhotos(route)
  }
  // Since the avatar keeps its place, sorting needs two album photos: an avatar and one photo give
  // a length of 1 and dragging stays off. It is off as well while publishing or in review, when
  // the order must not change. Album tiles get at + 1 because the avatar was split off: in
  // [avatar, a, b], a is 1 and b is 2. Their keys are photo ids, so a tile keeps its identity when
  // it moves.
  return (
    <PhotoGrid
      class={css.photos}
      disabled={album.length < 2 || logic.isPublishing || isPhotoReviewPending}
      onSort={(from, to) => photos.reorderPhoto(from, to)}
    >
      {avatar && (
        <PhotoTile
          key={avatar.id}
          dataKey="profile_edit_photo_tile_0"
          label="更换头像"
          badge={isAvatarReviewPending && <ReviewBadge />}
          onTap={replaceAvatar}
        >
          <EditablePicture picture={avatar} placeholderStyle="avatar" label="头像" />
          <span class={css.avatarBadge} data-key="profile_edit_avatar_badge">
            头像
          </span>
          <span class={css.replace} data-key="profile_edit_avatar_replace_button">
            更换
          </span>
        </PhotoTile>
      )}
      {album.map((photo, at) => (
        <AlbumTile key={photo.id} photo={photo} index={at + 1} logic={logic} />
      ))}
      {photos.canAddPhoto && (
        <AddPhotoTile
          key="add"
          dataKey="profile_edit_photo_add_button"
          label="添加照片"
          badge={isPhotoReviewPending && <ReviewBadge />}
          onTap={addPhotos}
        />
      )}
    </PhotoGrid>
  )
}

interface AlbumTileProps extends Pick<Props, 'logic'> {
  readonly photo: ProfileEditableImage
  /**
   * The position in photos.items, where 0 is the avatar, so the first album photo has 1.
   */
  readonly index: number
}

/**
 * The preview opens on the full list, avatar included, so the tile's index is also the right
 * starting page and needs no shift. The tile's data key follows its position and changes after a
 * drag, while the remove button's key follows the photo's id.
 */
const AlbumTile = ({ photo, index, logic }: AlbumTileProps) => (
  <PhotoTile
    place={index}
    dataKey={`profile_edit_photo_tile_${index}`}
    label={`照片${index}`}
    heroTag={heroTag(index)}
    previewKey={`profile_edit_photo_preview_${index}`}
    badge={logic.currentUser.isPhotoReviewPending && <ReviewBadge />}
    onTap={() => void openCommonImagePreview(previewsOf(logic.photos.items), { initialIndex: index })}
    removeKey={`profile_edit_photo_remove_${photo.id}`}
    onRemove={() => logic.photos.removePhotoAt(index)}
  >
    <EditablePicture picture={photo} placeholderStyle="avatar" label="照片" />
  </PhotoTile>
)

/**
 * Tile and preview both take their tag from here. Tags that differed would keep the two from being
 * matched for the transition between them.
 */
const heroTag = (index: number) => `profile_edit_preview_${index}`

/**
 * Maps the unfiltered list, so that entry 2 carries the tag of tile 2; dropping the avatar first
 * would shift every tag by one.
 */
const previewsOf = (photos: readonly ProfileEditableImage[]) =>
  photos.map((photo, index) => previewOf(photo, { heroTag: heroTag(index), heroBorderRadius: 10 }))

const ReviewBadge = () => (
  <span class={css.reviewBadge} data-key="profile_edit_photo_review_badge">
    审核中
  </span>
)
