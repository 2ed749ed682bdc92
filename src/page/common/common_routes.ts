import type { PageEntry } from '../../lib_base/routers/page_entry'

export const routes: readonly PageEntry[] = [
  { name: '/common/image-crop', load: async () => (await import('./crop/image_crop_page')).imageCropPage },
  { name: '/common/media-sheet', load: async () => (await import('./media_sheet/media_sheet')).mediaSheet },
]
