import { readRawText, requireMap } from '../../lib_base/util/record_reader'

/** What a file is uploaded for, with the words of the back end. */
export const UploadScene = {
  avatar: 'AVATAR',
  voiceSignature: 'VOICE_SIGNATURE',
  dynamicImage: 'DYNAMIC_IMAGE',
  dynamicVideo: 'DYNAMIC_VIDEO',
  dynamicVideoCover: 'DYNAMIC_VIDEO_COVER',
  feedbackImage: 'FEEDBACK_IMAGE',
  reportImage: 'REPORT_IMAGE',
  skillLevelScreenshot: 'SKILL_LEVEL_SCREENSHOT',
  orderRefundEvidence: 'ORDER_REFUND_EVIDENCE',
  liveRoomCover: 'LIVE_ROOM_COVER',
  userLogArchive: 'USER_LOG_ARCHIVE',
} as const
export type UploadScene = keyof typeof UploadScene

export interface PresignedUploadUrlReq {
  readonly scene: UploadScene
  /** Lower case, without its dot. */
  readonly extension: string
}

/** Where the bytes go, and where everybody finds them then. */
export interface PresignedUploadUrlResp {
  readonly uploadUrl: string
  readonly accessUrl: string
  readonly expiresAt: number
}

export function readPresignedUploadUrl(data: unknown): PresignedUploadUrlResp {
  const { uploadUrl, accessUrl, expiresAt } = requireMap(data)
  if (typeof (expiresAt ?? 0) !== 'number') throw new TypeError('expiresAt is no number')
  return {
    uploadUrl: readRawText(uploadUrl),
    accessUrl: readRawText(accessUrl),
    expiresAt: Math.trunc(Number(expiresAt ?? 0)),
  }
}

export interface UploadedFileResult {
  readonly accessUrl: string
}
