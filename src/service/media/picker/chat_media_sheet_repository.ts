import type { ImageSource } from '../../../lib_base/util/image_source'
import type { CommonPreviewImageItem } from '../preview/common_preview_image_item'
import type { WechatPickedImage, WechatPickedVideo } from './picked_media'

export type ChatMediaSheetAssetType = 'image' | 'video'

/** How much of the photo library the app may see. */
export type ChatMediaLibraryAccessState = 'full' | 'limited' | 'deniedOrUnknown'

/** A photo or video that the sheet offers. */
export interface ChatMediaSheetItem {
  readonly assetId: string
  readonly assetType: ChatMediaSheetAssetType
  readonly isGif: boolean
  readonly thumbnailProvider: ImageSource
  /** Photos only. */
  readonly previewImage?: CommonPreviewImageItem
  /** Videos only. */
  readonly durationMs?: number
  /** Width over height, of videos whose size is known. */
  readonly aspectRatio?: number
  /** Photos only. Nothing when the library doesn't hand over the file. */
  readonly loadPickedImage?: () => Promise<WechatPickedImage | undefined>
  /** Videos only. */
  readonly loadPickedVideo?: () => Promise<WechatPickedVideo | undefined>
}

export interface ChatMediaSheetPage {
  readonly title: string
  readonly items: readonly ChatMediaSheetItem[]
  readonly hasMore: boolean
}

/** Where the media sheet gets its photos or videos from. */
export interface ChatMediaSheetRepository {
  readonly assetType: ChatMediaSheetAssetType
  /** Pages count from 0. */
  loadPage(page: number, pageSize: number): Promise<ChatMediaSheetPage>
  loadLibraryAccessState(): Promise<ChatMediaLibraryAccessState>
  /** Lets the user choose what the app may see, when that is limited. Gives the ids of what was chosen. */
  presentLimitedAccessPicker(): Promise<readonly string[]>
}
