import type { Route } from '../../../lib_base/routers/route'
import type { DynamicPublishMedia } from '../../../logic/dynamic/publish/dynamic_publish_media'
import { openLocalImages } from '../../../service/media/preview/open_common_image_preview'
import { AddPhotoTile, LocalPhoto, PhotoGrid, PhotoTile } from '../../common/photos/photo_grid'
import { showDynamicMediaPickerSheet } from './dynamic_media_picker_sheet'
import css from './dynamic_publish_media.module.css'
import { DynamicPublishSelectedVideoTile } from './dynamic_publish_selected_video_tile'

interface Props {
  readonly media: DynamicPublishMedia
  readonly route: Route
}

/** The post's video, or its pictures and the way to more. */
export function DynamicPublishMediaPickerSection({ media, route }: Props) {
  const { selectedVideo, selectedImages: images } = media
  if (selectedVideo) {
    return <DynamicPublishSelectedVideoTile video={selectedVideo} onRemove={() => void media.removeVideo()} />
  }
  const add = async () => {
    const action = images.length > 0 ? 'image' : await showDynamicMediaPickerSheet(route)
    if (action) await (action === 'video' ? media.pickVideo : media.pickImages)(route)
  }
  const open = (index: number) =>
    openLocalImages(
      images.map(({ localPath }) => localPath),
      { index, heroTag: heroTagOf(index), heroBorderRadius: 9 },
    )
  return (
    <PhotoGrid
      class={css.images}
      disabled={!media.canReorder}
      onSort={(from, to) => media.reorderImage(from, to)}
    >
      {images.map(({ localPath }, index) => (
        <PhotoTile
          key={localPath}
          place={index}
          dataKey={`dynamic_publish_image_tile_${index}`}
          label={`图片${index + 1}`}
          heroTag={heroTagOf(index)}
          previewKey={`dynamic_publish_image_preview_${index}`}
          onTap={() => void open(index)}
          removeKey={`dynamic_publish_image_remove_${localPath}`}
          onRemove={() => media.removeImageAt(index)}
        >
          <LocalPhoto path={localPath} />
        </PhotoTile>
      ))}
      {media.canPickImages && (
        <AddPhotoTile
          key="add"
          dataKey="dynamic_publish_image_add_button"
          label="添加图片或视频"
          isBusy={media.picking.isRunning}
          onTap={() => void add()}
        />
      )}
    </PhotoGrid>
  )
}

const heroTagOf = (index: number) => `dynamic_publish_preview_hero_${index}`
