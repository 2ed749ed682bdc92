import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import type { SelectedDynamicVideo } from '../../../logic/dynamic/publish/selected_dynamic_media'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openCommonVideoPlayer } from '../../../service/media/preview/open_common_video_player'
import { LineIcon, videoPath } from '../../common/icons/line_icon'
import { RemoveMediaButton } from '../../common/photos/photo_grid'
import { PlayMark } from '../../common/post/post_marks'
import css from './dynamic_publish_media.module.css'

interface Props {
  readonly video: SelectedDynamicVideo
  readonly onRemove: () => void
}

/** A tap plays the video in full. */
export const DynamicPublishSelectedVideoTile = ({ video, onRemove }: Props) => (
  <div class={css.video} data-key="dynamic_publish_video_tile">
    <button
      type="button"
      class={css.cover}
      style={{ aspectRatio: video.safeAspectRatio }}
      aria-label="播放视频"
      data-key="dynamic_publish_video_preview"
      onClick={() => void play(video)}
    >
      <SourceImage
        source={{ kind: 'file', path: video.coverLocalPath }}
        fit="cover"
        errorBuilder={() => <LineIcon path={videoPath} size={40} />}
      />
      <span data-key="dynamic_publish_video_play_button">
        <PlayMark size={56} />
      </span>
      <span class={css.caption}>
        <b data-key="dynamic_publish_video_filename">{video.fileName}</b>
        {video.durationText && <span data-key="dynamic_publish_video_duration">{video.durationText}</span>}
      </span>
    </button>
    <RemoveMediaButton dataKey="dynamic_publish_video_remove_button" onTap={onRemove} />
  </div>
)

const play = (video: SelectedDynamicVideo) =>
  openCommonVideoPlayer({
    sourceType: 'file',
    sourcePath: video.localPath,
    coverImage: new CommonPreviewImageItem({ sourceType: 'file', path: video.coverLocalPath }),
    title: video.fileName,
    autoPlay: true,
    aspectRatio: video.safeAspectRatio,
  })
