/*
 * Shows a post's media in one of three layouts: a video tile, a single large picture or a grid.
 * Tapping a picture opens the preview with all the addresses at that index, while tapping a video
 * starts the player. Both kinds of large tile take their shape from `safeAspectRatio`, and
 * `Picture` fills the tiles and the cells of the grid alike.
 */
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { DynamicMedia } from '../../../model/dynamic/dynamic_post'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { openCommonVideoPlayer } from '../../../service/media/preview/open_common_video_player'
import { HomeNetworkImage } from '../images/home_network_image'
import { CommonPreviewSourceHero } from '../preview/common_preview_source_hero'
import css from './dynamic_post_media.module.css'
import { MediaBadges, PlayMark } from './post_marks'

interface DynamicPostMediaProps {
  readonly media: DynamicMedia
  /** Above the video that plays in full. */
  readonly title: string
  /**
   * Called once for the hero around a picture and again when that picture is opened, so it must
   * give the same text for the same index each time.
   */
  readonly heroTagOf: (index: number) => string
}

/** A post's pictures or its video. A tap shows them in full. */
export function DynamicPostMedia({ media, title, heroTagOf }: DynamicPostMediaProps) {
  const urls = media.previewUrls
  const open = (index: number) =>
    openNetworkImages(urls, { index, heroTag: heroTagOf(index), heroBorderRadius: 10 })
  // Comes before the count of pictures, so a post with a video never gets the grid, even if it has
  // several preview addresses.
  if (media.hasVideo) return <VideoTile media={media} title={title} />
  // Takes in an empty list as well as a single address. The tile draws `displayImageUrl`, not an
  // entry of `urls`.
  if (urls.length < 2) return <SingleTile media={media} heroTag={heroTagOf(0)} onTap={() => void open(0)} />
  // Exactly two pictures get 2 columns and more get 3, so four pictures have 3 as well. The index
  // is the key here, which allows the same address to occur twice.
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

/**
 * Stands for index 0 only: the caller gives it the tag and the tap for that place.
 */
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
      <MediaBadges media={media} />
    </button>
  </CommonPreviewSourceHero>
)

function VideoTile({ media, title }: Pick<DynamicPostMediaProps, 'media' | 'title'>) {
  const play = async () => {
    // `hasVideo` brought the tile here, but it doesn't mean that the video can be played. This is
    // checked on the tap, so the tile still appears and an unplayable video ends in a toast
    // without opening the player.
    if (!media.hasPlayableVideo) {
      AppToast.show('该视频暂不可播放')
      return
    }
    // Without an address the player gets no cover at all, instead of a preview item with an empty
    // path.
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
      <PlayMark size={52} />
      <MediaBadges media={media} />
    </button>
  )
}

/**
 * An empty address never reaches `HomeNetworkImage`; the label is written out in its place.
 * Otherwise the same label goes along for the placeholder.
 */
const Picture = ({ url, label }: { readonly url: string; readonly label: string }) =>
  url === '' ? (
    <span class={css.empty}>{label}</span>
  ) : (
    <HomeNetworkImage url={url} width="100%" height="100%" placeholderStyle="post" placeholderLabel={label} />
  )
