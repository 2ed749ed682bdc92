import { record } from '../../lib_base/util/record'
import {
  asMap,
  firstText,
  type JsonMap,
  readInt,
  readMember,
  readText,
} from '../../lib_base/util/record_reader'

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

export const UserLogUploadTriggerMode = {
  http: 'HTTP',
  im: 'IM',
  dual: 'DUAL',
  unknown: 'UNKNOWN',
} as const
export type UserLogUploadTriggerMode = keyof typeof UserLogUploadTriggerMode

/** The back end's wish to see a user's logs. */
export class UserLogUploadTask extends record<{
  readonly taskId: string
  readonly status: UserLogUploadTaskStatus
  readonly triggerMode: UserLogUploadTriggerMode
  readonly createdAt: string
  readonly deliveredAt: string
  readonly startedAt: string
  readonly finishedAt: string
}>() {
  static fromJson(value: unknown): UserLogUploadTask {
    const json = asMap(value)
    return new UserLogUploadTask({
      taskId: firstText(json.taskId, json.id),
      status: readMember(json.status, UserLogUploadTaskStatus, 'unknown'),
      triggerMode: readMember(json.triggerMode, UserLogUploadTriggerMode, 'unknown'),
      createdAt: firstText(json.createdAt, json.createTime),
      deliveredAt: readText(json.deliveredAt),
      startedAt: readText(json.startedAt),
      finishedAt: readText(json.finishedAt),
    })
  }

  /** One that is "uploading" was cut off, and runs again. */
  get isExecutable(): boolean {
    return ['pending', 'delivered', 'uploading'].includes(this.status)
  }
}

/** Where the archive goes. */
export class UserLogUploadStartResp extends record<{
  readonly task: UserLogUploadTask
  readonly uploadUrl: string
  readonly accessUrl: string
  readonly expiresAt: number
}>() {
  static fromJson(value: unknown): UserLogUploadStartResp {
    const json = asMap(value)
    return new UserLogUploadStartResp({
      task: UserLogUploadTask.fromJson(json.task),
      uploadUrl: readText(json.uploadUrl),
      accessUrl: readText(json.accessUrl),
      expiresAt: readInt(json.expiresAt),
    })
  }
}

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
