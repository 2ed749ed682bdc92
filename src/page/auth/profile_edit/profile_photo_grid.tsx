import type { Route } from '../../../lib_base/routers/route'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import { Sortable } from '../../../lib_base/widgets/sortable/sortable'
import type { ProfileEditLogic } from '../../../logic/auth/profile_edit/profile_edit_logic'
import type { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openCommonImagePreview } from '../../../service/media/preview/open_common_image_preview'
import { cameraPath, LineIcon } from '../../common/icons/line_icon'
import { HomeImagePlaceholder } from '../../common/images/home_image_placeholder'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import css from './profile_photo_grid.module.css'

interface Props {
  readonly logic: ProfileEditLogic
  readonly route: Route
}

/** The avatar, which keeps its place, the album, whose photos can be dragged, and the way to more. */
export function ProfilePhotoGrid({ logic, route }: Props) {
  const { photos, currentUser } = logic
  const { isAvatarReviewPending, isPhotoReviewPending } = currentUser
  const [avatar, ...album] = photos.items
  const replaceAvatar = () => {
    if (isAvatarReviewPending) logic.showProfileReviewPendingToast('头像')
    else void photos.replaceAvatarPhoto(route)
  }
  const addPhotos = () => {
    if (isPhotoReviewPending) logic.showProfileReviewPendingToast('相册')
    else void photos.addPhotos(route)
  }
  return (
    <Sortable
      layout="grid"
      class={css.grid}
      disabled={album.length < 2 || logic.isPublishing || isPhotoReviewPending}
      onSort={(from, to) => photos.reorderPhoto(from, to)}
    >
      {avatar && (
        <div key={avatar.id} class={css.tile} data-key="profile_edit_photo_tile_0">
          <button type="button" class={css.picture} aria-label="更换头像" onClick={replaceAvatar}>
            <Picture photo={avatar} label="头像" />
            <span class={css.avatarBadge} data-key="profile_edit_avatar_badge">
              头像
            </span>
            <span class={css.replace} data-key="profile_edit_avatar_replace_button">
              更换
            </span>
          </button>
          {isAvatarReviewPending && <ReviewBadge />}
        </div>
      )}
      {album.map((photo, at) => (
        <AlbumTile key={photo.id} photo={photo} index={at + 1} logic={logic} />
      ))}
      {photos.canAddPhoto && (
        <div key="add" class={css.tile}>
          <button
            type="button"
            class={`${css.picture} ${css.add}`}
            aria-label="添加照片"
            data-ink=""
            data-key="profile_edit_photo_add_button"
            onClick={addPhotos}
          >
            <LineIcon path={cameraPath} size={30} />
          </button>
          {isPhotoReviewPending && <ReviewBadge />}
        </div>
      )}
    </Sortable>
  )
}

interface AlbumTileProps extends Pick<Props, 'logic'> {
  readonly photo: ProfileEditableImage
  readonly index: number
}

const AlbumTile = ({ photo, index, logic }: AlbumTileProps) => (
  <div class={css.tile} data-sort={index} data-key={`profile_edit_photo_tile_${index}`}>
    <CommonPreviewSourceHero heroTag={heroTag(index)}>
      <button
        type="button"
        class={css.picture}
        aria-label={`照片${index}`}
        data-key={`profile_edit_photo_preview_${index}`}
        onClick={() => void openCommonImagePreview(previewsOf(logic.photos.items), { initialIndex: index })}
      >
        <Picture photo={photo} label="照片" />
      </button>
    </CommonPreviewSourceHero>
    {logic.currentUser.isPhotoReviewPending && <ReviewBadge />}
    <button
      type="button"
      class={css.remove}
      aria-label="删除"
      data-key={`profile_edit_photo_remove_${photo.id}`}
      onClick={() => logic.photos.removePhotoAt(index)}
    >
      <LineIcon path="m8 8 8 8m0-8-8 8" size={20} />
    </button>
  </div>
)

const heroTag = (index: number) => `profile_edit_preview_${index}`

const previewsOf = (photos: readonly ProfileEditableImage[]) =>
  photos.map(
    ({ hasLocalFile, localPath, remoteUrl }, index) =>
      new CommonPreviewImageItem({
        sourceType: hasLocalFile ? 'file' : 'network',
        path: hasLocalFile ? localPath : remoteUrl,
        heroTag: heroTag(index),
        heroBorderRadius: 10,
      }),
  )

const Picture = ({ photo, label }: { readonly photo: ProfileEditableImage; readonly label: string }) =>
  photo.hasLocalFile ? (
    <SourceImage
      source={{ kind: 'file', path: photo.localPath }}
      width="100%"
      height="100%"
      fit="cover"
      errorBuilder={() => <HomeImagePlaceholder style="neutral" />}
    />
  ) : (
    <HomeNetworkImage
      url={photo.remoteUrl}
      width="100%"
      height="100%"
      placeholderStyle="avatar"
      placeholderLabel={label}
    />
  )

const ReviewBadge = () => (
  <span class={css.reviewBadge} data-key="profile_edit_photo_review_badge">
    审核中
  </span>
)
