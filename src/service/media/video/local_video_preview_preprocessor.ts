/*
 * Prepares a local video for preview: it saves a frame as a cover file, then reads size and
 * duration. Each step opens a player of its own and disposes it even on failure. The cover is
 * required and the details are not, so a video whose details can't be read still gets a preview.
 * The cover file stays until cleanup is called with its path.
 */
import { logger } from '../../../lib_base/log/x_log'
import { nextMicros } from '../../../platform/clock/clock'
import { fileStore } from '../../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../../platform/files/file_store'
import {
  type AppVideoPlayerPlatformController,
  BrowserVideoPlayer,
} from '../../../platform/video/video_player'

export interface ExtractedVideoCover {
  readonly path: string
  readonly mimeType: string
  /** The app made the file and may delete it. */
  readonly isGenerated: boolean
}

/** What can't be read is left out; the aspect ratio is then 1. */
export interface LocalVideoMetadata {
  readonly width?: number
  readonly height?: number
  readonly aspectRatio: number
  readonly durationSeconds?: number
}

export interface PreparedLocalVideoPreview extends LocalVideoMetadata {
  readonly cover: ExtractedVideoCover
}

const COVER_TYPE = 'image/jpeg'

/** Takes the first frame of a video on this device as a picture. */
const takeFirstFrame = async (path: string): Promise<Blob | undefined> => {
  const player = new BrowserVideoPlayer({ type: 'file', path }, { muted: true })
  try {
    await player.initialize()
    // The await matters: without it the finally block would start to dispose the player while the
    // picture is still being taken.
    return await player.takePicture(COVER_TYPE, 0.85)
  } finally {
    await player.dispose()
  }
}

export class LocalVideoCoverExtractor {
  constructor(
    private readonly files: FileStore = fileStore,
    private readonly take: (path: string) => Promise<Blob | undefined> = takeFirstFrame,
  ) {}

  async extractFirstFrame(videoPath: string): Promise<ExtractedVideoCover> {
    const picture = await this.take(videoPath)
    // Thrown before anything is written, so a failure here leaves no file behind.
    if (!picture) throw new Error('视频封面提取失败')
    const path = `${temporaryDirectory}/video_cover_${nextMicros()}.jpg`
    await this.files.write(path, picture)
    return { path, mimeType: COVER_TYPE, isGenerated: true }
  }
}

export class VideoPlayerVideoMetadataReader {
  constructor(
    private readonly open: (path: string) => AppVideoPlayerPlatformController = (path) =>
      new BrowserVideoPlayer({ type: 'file', path }),
  ) {}

  async read(videoPath: string): Promise<LocalVideoMetadata> {
    const player = this.open(videoPath)
    try {
      await player.initialize()
      const { width, height, durationMs } = player.value
      // Sizes are rounded, but the ratio uses the exact ones: 1080 by 1920 gives 0.5625. A value
      // of 0 counts as unknown and becomes undefined.
      return {
        width: width > 0 ? Math.round(width) : undefined,
        height: height > 0 ? Math.round(height) : undefined,
        aspectRatio: width > 0 && height > 0 ? width / height : 1,
        durationSeconds: durationMs > 0 ? Math.trunc(durationMs / 1000) : undefined,
      }
    } finally {
      await player.dispose()
    }
  }
}

/** Prepares a video that the user picked for showing and uploading. */
export class LocalVideoPreviewPreprocessor {
  constructor(
    private readonly covers = new LocalVideoCoverExtractor(),
    private readonly metadata = new VideoPlayerVideoMetadataReader(),
    private readonly files: FileStore = fileStore,
  ) {}

  /** Fails only when there is no cover. */
  async prepare(videoPath: string): Promise<PreparedLocalVideoPreview> {
    // Stands outside the try block, so that a missing cover rejects the whole call.
    const cover = await this.covers.extractFirstFrame(videoPath)
    try {
      return { cover, ...(await this.metadata.read(videoPath)) }
    } catch (error) {
      logger.error(`本地视频预览元数据读取失败: videoPath=${videoPath}`, { error })
      // The cover is already on disk at this point, so it is returned for the caller to show and
      // later clean up.
      return { cover, aspectRatio: 1 }
    }
  }

  /**
   * Deletes whatever path it gets and knows nothing of isGenerated, so the caller must pass only
   * covers the app made. A blank path is ignored.
   */
  async cleanupSelectedCover(coverPath: string): Promise<void> {
    const path = coverPath.trim()
    if (path !== '') await this.files.delete(path)
  }
}
