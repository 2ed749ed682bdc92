import { extensionOf } from '../../../lib_base/util/file_name'

const imageTypes: Readonly<Record<string, string>> = {
  png: 'image/png',
  heic: 'image/heic',
  webp: 'image/webp',
  gif: 'image/gif',
}
const videoTypes: Readonly<Record<string, string>> = {
  mov: 'video/quicktime',
  m4v: 'video/x-m4v',
  mkv: 'video/x-matroska',
  webm: 'video/webm',
}

/** What the library says of a picture or, when it says nothing, what its name does. */
export const imageMimeType = (told: string, path: string): string =>
  told.trim().toLowerCase() || (imageTypes[extensionOf(path)] ?? 'image/jpeg')

export const videoMimeType = (told: string, path: string): string =>
  told.trim().toLowerCase() || (videoTypes[extensionOf(path)] ?? 'video/mp4')
