/*
 * Lists the common pages and sheets by name, with a loader for each. A page's module is imported
 * when its load runs, which keeps it out of the code that reads this list.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/common/camera', load: async () => (await import('./camera/camera_page')).cameraPage },
  {
    name: '/common/image-crop',
    load: async () => (await import('./crop/common_image_crop_page')).commonImageCropPage,
  },
  {
    name: '/common/image-preview',
    // Every load has to resolve to the page entry itself, not to its module. Options such as
    // transition and seeThrough stand beside load, so they can be read before the module has
    // arrived.
    load: async () => (await import('./preview/common_image_preview_page')).commonImagePreviewPage,
    transition: 'own',
    durationMs: 280,
    seeThrough: true,
  },
  {
    name: '/common/video-player',
    load: async () => (await import('./video/common_video_player_page')).commonVideoPlayerPage,
    transition: 'fade',
    durationMs: 160,
  },
  {
    name: '/common/media-sheet',
    load: async () => (await import('./media_sheet/media_sheet')).mediaSheet,
    enableDrag: false,
  },
  {
    name: '/common/birth-date-picker',
    load: async () =>
      (await import('./birth_date/profile_birth_date_picker_sheet')).profileBirthDatePickerSheet,
    barrierLabel: '生日选择器',
  },
  {
    name: '/common/profile-voice',
    load: async () => (await import('./voice/profile_edit_voice_sheet')).profileEditVoiceSheet,
    barrierLabel: '语音介绍弹窗',
  },
]
