/** Why media is picked. Each reason has its own permission to ask for. */
export type AppMediaPickScene =
  | 'profilePhoto'
  | 'chatImage'
  | 'chatCamera'
  | 'dynamicMedia'
  | 'liveRoomCover'
  | 'withdrawIdentity'
  | 'reportImage'
  | 'feedbackImage'
  | 'orderRefundEvidence'
  | 'companionSkillScreenshot'

export type WechatPickedImageType = 'image' | 'gif'

/** The picture is the user's own: whoever gets it may read its file, and never deletes it. */
export interface WechatPickedImage {
  readonly path: string
  readonly mimeType: string
  readonly type: WechatPickedImageType
}

export interface WechatPickedVideo {
  readonly path: string
  readonly mimeType: string
}
