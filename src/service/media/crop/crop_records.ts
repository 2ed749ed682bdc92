/** What a picture is cropped for, with its name in trace ids and log lines. */
export const UploadCropScene = {
  onboardingAvatar: 'onboarding_avatar',
  liveRoomCover: 'live_room_cover',
  companionSkillLevelScreenshot: 'companion_skill_level_screenshot',
} as const
export type UploadCropScene = keyof typeof UploadCropScene

export interface CommonImageCropArgs {
  readonly sourcePath: string
  readonly scene: UploadCropScene
  readonly traceId: string
}

export interface LocalImageAsset {
  /** The file to upload. */
  readonly sourcePath: string
  readonly kind: 'galleryCropResult'
}

export interface CommonImageCropResult {
  readonly outputPath: string
  readonly asset: LocalImageAsset
  readonly didCrop: boolean
  readonly didEditImage: boolean
  /** Nothing was changed: the output is the user's own picture, not a copy that may be deleted. */
  readonly reusedSourcePath: boolean
}
