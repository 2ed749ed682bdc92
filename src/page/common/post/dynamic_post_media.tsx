import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { DynamicMedia } from '../../../model/dynamic/dynamic_post'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { openCommonVideoPlayer } from '../../../service/media/preview/open_common_video_player'
import { HomeNetworkImage } from '../images/home_network_image'
import { CommonPreviewSourceHero } from '../preview/common_preview_source_hero'
import css from './dynamic_post_media.module.css'

interface DynamicPostMediaProps {
  readonly media: DynamicMedia
  /** Above the video that plays in full. */
  readonly title: string
  readonly heroTagOf: (index: number) => string
}

/** A post's pictures or its video. A tap shows them in full. */
export function DynamicPostMedia({ media, title, heroTagOf }: DynamicPostMediaProps) {
  const urls = media.previewUrls
  const open = (index: number) =>
    openNetworkImages(urls, { index, heroTag: heroTagOf(index), heroBorderRadius: 10 })
  if (media.hasVideo) return <VideoTile media={media} title={title} />
  if (urls.length < 2) return <SingleTile media={media} heroTag={heroTagOf(0)} onTap={() => void open(0)} />
  return (
    <div class={css.grid} data-columns={urls.length === 2 ? 2 : 3}>
      {urls.map((url, index) => (
        <CommonPreviewSourceHero key={index} heroTag={heroTagOf(index)}>
          <button
            type="button"
            class={css.cell}
            aria-label={`图片 ${index + 1}`}
            onClick={() => void open(index)}
          >
            <Picture url={url} label="图片动态" />
          </button>
        </CommonPreviewSourceHero>
      ))}
    </div>
  )
}

interface SingleTileProps {
  readonly media: DynamicMedia
  readonly heroTag: string
  readonly onTap: () => void
}

const SingleTile = ({ media, heroTag, onTap }: SingleTileProps) => (
  <CommonPreviewSourceHero heroTag={heroTag}>
    <button
      type="button"
      class={css.tile}
      style={{ aspectRatio: media.safeAspectRatio }}
      aria-label="查看图片"
      onClick={() => onTap()}
    >
      <Picture url={media.displayImageUrl} label="图片动态" />
      {media.mediaCount > 1 && <GalleryBadge />}
    </button>
  </CommonPreviewSourceHero>
)

function VideoTile({ media, title }: Pick<DynamicPostMediaProps, 'media' | 'title'>) {
  const play = async () => {
    if (!media.hasPlayableVideo) {
      AppToast.show('该视频暂不可播放')
      return
    }
    const cover = media.preferredImageUrl
    await openCommonVideoPlayer({
      sourceType: 'network',
      sourcePath: media.videoUrl,
      coverImage: cover ? new CommonPreviewImageItem({ sourceType: 'network', path: cover }) : undefined,
      title,
      autoPlay: true,
      aspectRatio: media.safeAspectRatio,
    })
  }
  return (
    <button
      type="button"
      class={css.tile}
      style={{ aspectRatio: media.safeAspectRatio }}
      aria-label="播放视频"
      onClick={() => void play()}
    >
      <Picture url={media.displayImageUrl} label="视频动态" />
      <span class={css.play}>
        <svg width="24" height="24" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
          <path d="M8 5.3c0-1 1.1-1.6 2-1.1l10 6.7c.8.5.8 1.7 0 2.2L10 19.8c-.9.5-2-.1-2-1.1z" />
        </svg>
      </span>
      <span class={css.badges}>
        <svg width="16" height="16" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
          <path d="M4 6h10a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V8c0-1.1.9-2 2-2zm14 4 4-2.5v9L18 14z" />
        </svg>
        {media.mediaCount > 1 && <GalleryIcon />}
      </span>
    </button>
  )
}

const Picture = ({ url, label }: { readonly url: string; readonly label: string }) =>
  url === '' ? (
    <span class={css.empty}>{label}</span>
  ) : (
    <HomeNetworkImage url={url} width="100%" height="100%" placeholderStyle="post" placeholderLabel={label} />
  )

const GalleryBadge = () => (
  <span class={css.badges}>
    <GalleryIcon />
  </span>
)

const GalleryIcon = () => (
  <svg width="16" height="16" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
    <path d="M7 3h12a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V5c0-1.1.9-2 2-2zM2 7h1.5v13.5H17V22H4a2 2 0 0 1-2-2z" />
  </svg>
)
