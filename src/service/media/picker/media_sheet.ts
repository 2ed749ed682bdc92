/*
 * Opens the one media sheet over a page for photos, videos or chat pictures. The three functions
 * differ in label and result type and share showMediaSheet, which turns a sheet left without a
 * choice into an empty list.
 */
import { openSheet } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import type { ChatMediaSheetRepository } from './chat_media_sheet_repository'
import type { WechatPickedImage, WechatPickedVideo } from './picked_media'

export interface MediaSheetArgs {
  readonly repository: ChatMediaSheetRepository
  readonly maxAssets: number
  readonly confirmLabel: string
}

export interface MediaSheetOptions extends MediaSheetArgs {
  readonly barrierLabel?: string
}

/** Shows the photos of the library in a sheet over the page. Empty when the user leaves it. */
export const showCommonMediaPickerSheet = (page: Route, options: MediaSheetOptions) =>
  showMediaSheet<WechatPickedImage>(page, { barrierLabel: '图片选择器', ...options })

/**
 * The label stands before the spread, so one given in the options replaces it.
 */
export const showCommonVideoMediaPickerSheet = (page: Route, options: MediaSheetOptions) =>
  showMediaSheet<WechatPickedVideo>(page, { barrierLabel: '视频选择器', ...options })

export const showChatMediaSheet = (page: Route, args: MediaSheetArgs) =>
  showCommonMediaPickerSheet(page, { ...args, barrierLabel: '聊天图片选择器' })

async function showMediaSheet<Picked>(
  page: Route,
  { barrierLabel, ...args }: MediaSheetOptions,
): Promise<readonly Picked[]> {
  const picked = await openSheet('/common/media-sheet', args, { page, barrierLabel })
  // The cast isn't checked at run time. It holds as long as the repository offers the kind of
  // asset that the calling function promises.
  return (picked ?? []) as readonly Picked[]
}
