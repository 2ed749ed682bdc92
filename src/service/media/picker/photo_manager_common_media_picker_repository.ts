/*
 * Turns pages of the phone's photo library into items for the chat media sheet, either photos or
 * videos, as the asset type given to the constructor decides. Listing a page reads details and
 * thumbnail sources only. An asset's file is opened when its item is asked for the picked image or
 * video. Access questions go to the same library, with the same asset type.
 */
import { photoLibrary } from '../../../platform/photo_library/chosen_photos'
import type { PhotoAccess, PhotoAsset, PhotoLibrary } from '../../../platform/photo_library/photo_library'
import { CommonPreviewImageItem } from '../preview/common_preview_image_item'
import type {
  ChatMediaLibraryAccessState,
  ChatMediaSheetAssetType,
  ChatMediaSheetItem,
  ChatMediaSheetPage,
  ChatMediaSheetRepository,
} from './chat_media_sheet_repository'
import { imageMimeType, videoMimeType } from './media_mime_type'

const accessStates: Readonly<Record<PhotoAccess, ChatMediaLibraryAccessState>> = {
  authorized: 'full',
  limited: 'limited',
  denied: 'deniedOrUnknown',
}

/** The photos or the videos of the phone's library. */
export class PhotoManagerCommonMediaPickerRepository implements ChatMediaSheetRepository {
  static readonly image = new PhotoManagerCommonMediaPickerRepository('image')
  static readonly video = new PhotoManagerCommonMediaPickerRepository('video')

  constructor(
    readonly assetType: ChatMediaSheetAssetType,
    private readonly library: PhotoLibrary = photoLibrary,
  ) {}

  /**
   * Pages count from 0. With 45 assets and a page size of 20, page 1 has more because 40 < 45, and
   * page 2 has none because 60 is not.
   */
  async loadPage(page: number, pageSize: number): Promise<ChatMediaSheetPage> {
    const { assets, total } = await this.library.loadPage(this.assetType, page, pageSize)
    return {
      title: '最近项目',
      items: assets.map(this.assetType === 'image' ? photoItem : videoItem),
      hasMore: (page + 1) * pageSize < total,
    }
  }

  async loadLibraryAccessState(): Promise<ChatMediaLibraryAccessState> {
    return accessStates[await this.library.getAccess(this.assetType)]
  }

  /**
   * Asks the library to extend access only when access is limited. With full or denied access it
   * returns an empty list and shows nothing.
   */
  async presentLimitedAccessPicker(): Promise<readonly string[]> {
    const isLimited = (await this.loadLibraryAccessState()) === 'limited'
    return isLimited ? this.library.extendAccess(this.assetType) : []
  }
}

function photoItem(asset: PhotoAsset): ChatMediaSheetItem {
  const type = asset.mimeType.trim().toLowerCase()
  // Either sign is enough: an asset titled "Cat.GIF " counts as a GIF even when its MIME type says
  // otherwise.
  const isGif = type === 'image/gif' || asset.title.trim().toLowerCase().endsWith('.gif')
  return {
    assetId: asset.id,
    assetType: 'image',
    isGif,
    thumbnailProvider: asset.thumbnail,
    previewImage: new CommonPreviewImageItem({
      sourceType: 'asset',
      path: asset.id,
      assetImageProvider: asset.picture,
    }),
    async loadPickedImage() {
      // A missing or blank path means there is no file to hand over, so the result is undefined
      // rather than an image with an empty path.
      const path = (await asset.openFile())?.trim()
      return path
        ? { path, mimeType: imageMimeType(asset.mimeType, path), type: isGif ? 'gif' : 'image' }
        : undefined
    },
  }
}

function videoItem(asset: PhotoAsset): ChatMediaSheetItem {
  // Missing video details become 0, which gives a duration of 0 and, through the check below, an
  // undefined aspect ratio instead of a division by zero.
  const { width = 0, height = 0, durationMs = 0 } = asset.video ?? {}
  return {
    assetId: asset.id,
    assetType: 'video',
    isGif: false,
    thumbnailProvider: asset.thumbnail,
    durationMs,
    aspectRatio: width >= 1 && height >= 1 ? width / height : undefined,
    async loadPickedVideo() {
      const path = (await asset.openFile())?.trim()
      return path ? { path, mimeType: videoMimeType(asset.mimeType, path) } : undefined
    },
  }
}
