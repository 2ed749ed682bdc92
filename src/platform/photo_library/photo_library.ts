import type { ImageSource } from '../../lib_base/util/image_source'

export type PhotoKind = 'image' | 'video'

/** A photo or video of the phone's library. */
export interface PhotoAsset {
  readonly id: string
  /** Its name as the user knows it, such as "IMG_2041.JPG". */
  readonly title: string
  /** Empty when the library doesn't tell. */
  readonly mimeType: string
  readonly thumbnail: ImageSource
  /** The photo in full. A video has none. */
  readonly picture?: ImageSource
  readonly video?: VideoFacts
  /** The path of its file, which stays the user's. Undefined when the library can't hand it over. */
  openFile(): Promise<string | undefined>
}

export interface VideoFacts {
  /** In pixels; 0 when unknown. */
  readonly width: number
  readonly height: number
  readonly durationMs: number
}

export interface PhotoPage {
  readonly assets: readonly PhotoAsset[]
  /** How many there are on all pages together. */
  readonly total: number
}

export type PhotoAccess = 'authorized' | 'limited' | 'denied'

export interface PhotoLibrary {
  getAccess(kind: PhotoKind): Promise<PhotoAccess>
  /** Newest first. Pages count from 0. */
  loadPage(kind: PhotoKind, page: number, size: number): Promise<PhotoPage>
  /** Where the app may see only some: lets the user choose more of them. Gives the ids of those. */
  extendAccess(kind: PhotoKind): Promise<readonly string[]>
}
