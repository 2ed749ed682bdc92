import { anyText, by, int, jsonRecord, member, text } from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'
import type { JsonMap } from '../../lib_base/util/record_reader'

export const UserLogUploadTaskStatus = {
  pending: 'PENDING',
  delivered: 'DELIVERED',
  uploading: 'UPLOADING',
  success: 'SUCCESS',
  failed: 'FAILED',
  expired: 'EXPIRED',
  canceled: 'CANCELED',
  unknown: 'UNKNOWN',
} as const
export type UserLogUploadTaskStatus = keyof typeof UserLogUploadTaskStatus

/** Whether the phone has something to do for a task. One that is "uploading" was cut off, and runs again. */
const isWaiting: Readonly<Record<UserLogUploadTaskStatus, boolean>> = {
  pending: true,
  delivered: true,
  uploading: true,
  success: false,
  failed: false,
  expired: false,
  canceled: false,
  unknown: false,
}

export const UserLogUploadTriggerMode = {
  http: 'HTTP',
  im: 'IM',
  dual: 'DUAL',
  unknown: 'UNKNOWN',
} as const
export type UserLogUploadTriggerMode = keyof typeof UserLogUploadTriggerMode

/** The back end's wish to see a user's logs. */
export class UserLogUploadTask extends jsonRecord({
  taskId: anyText('taskId', 'id'),
  status: member(UserLogUploadTaskStatus, 'unknown'),
  triggerMode: member(UserLogUploadTriggerMode, 'unknown'),
  createdAt: anyText('createdAt', 'createTime'),
  deliveredAt: text(),
  startedAt: text(),
  finishedAt: text(),
}) {
  get isExecutable(): boolean {
    return isWaiting[this.status]
  }
}

/** Where the archive goes. */
export class UserLogUploadStartResp extends jsonRecord({
  task: by((value) => UserLogUploadTask.fromJson(value)),
  uploadUrl: text(),
  accessUrl: text(),
  expiresAt: int(),
}) {}

export interface UserLogUploadClientMetaReq {
  readonly platform: 'Android'
  readonly appVersion: string
  readonly buildNumber: string
  readonly deviceModel: string
  readonly osVersion: string
  readonly logDir: string
  readonly generatedAtMillis: number
}

export interface UserLogUploadCompleteReq {
  readonly fileName: string
  readonly fileSizeBytes: number
  readonly fileCount: number
  readonly clientMeta: UserLogUploadClientMetaReq
}

export class UserLogUploadFailReq extends record<{
  readonly errorCode: string
  readonly errorMessage: string
}>() {
  toJson(): JsonMap {
    const { errorCode, errorMessage } = this
    return { ...(errorCode.trim() !== '' && { errorCode }), errorMessage }
  }
}
