import { openPage } from '../../../lib_base/routers/open_page'
import type { CommonPreviewImageItem } from './common_preview_image_item'

export interface CommonVideoPlayerArgs {
  readonly sourceType: 'network' | 'file'
  readonly sourcePath: string
  /** Shown until the video is. */
  readonly coverImage?: CommonPreviewImageItem
  readonly title: string
  readonly autoPlay: boolean
  /** Width over height, until the video tells its own. */
  readonly aspectRatio: number
}

/** Plays one video in full. Settles when the user has closed it. */
export async function openCommonVideoPlayer(args: CommonVideoPlayerArgs): Promise<void> {
  if (args.sourcePath.trim() !== '') await openPage('/common/video-player', args)
}
