export type SystemPermission = 'camera' | 'microphone' | 'notification'

/** "denied" can still be asked for; "permanentlyDenied" and "restricted" can't. */
export type PermissionStatus =
  'granted' | 'denied' | 'limited' | 'provisional' | 'restricted' | 'permanentlyDenied'

export type PermissionStatuses = ReadonlyMap<SystemPermission, PermissionStatus>

export type PhotoLibraryKinds = 'images' | 'imagesAndVideos'

export type PhotoLibraryState = 'authorized' | 'limited' | 'restricted' | 'denied' | 'notDetermined'

/** What the phone's system lets the app use. */
export interface AppPermissionPlatformAdapter {
  /** As they are now; the user isn't asked. */
  getStatuses(permissions: readonly SystemPermission[]): Promise<PermissionStatuses>
  /** Has the system ask the user for all of them at once. */
  request(permissions: readonly SystemPermission[]): Promise<PermissionStatuses>
  getPhotoLibraryState(kinds: PhotoLibraryKinds): Promise<PhotoLibraryState>
  requestPhotoLibrary(kinds: PhotoLibraryKinds): Promise<PhotoLibraryState>
  /** Opens the app's page in the system's settings. False when it can't. */
  openSettings(): Promise<boolean>
}

/** What no answer of the user's could change, such as a missing microphone. The message is for the user. */
export class PermissionUnavailableError extends Error {
  override readonly name = 'PermissionUnavailableError'
}
