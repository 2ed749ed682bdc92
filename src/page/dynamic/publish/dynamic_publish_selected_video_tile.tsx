import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import type { SelectedDynamicVideo } from '../../../logic/dynamic/publish/selected_dynamic_media'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openCommonVideoPlayer } from '../../../service/media/preview/open_common_video_player'
import { LineIcon, videoPath } from '../../common/icons/line_icon'
import { RemoveMediaButton } from '../../common/photos/photo_grid'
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
      <span class={css.play} data-key="dynamic_publish_video_play_button">
        <svg width="26" height="26" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
          <path d="M8 5.3c0-1 1.1-1.6 2-1.1l10 6.7c.8.5.8 1.7 0 2.2L10 19.8c-.9.5-2-.1-2-1.1z" />
        </svg>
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
