/*
 * Reads a log upload command from JSON and writes it back. The task and its time are accepted
 * under camelCase or snake_case keys, but written in camelCase only.
 */
import { record } from '../../lib_base/util/record'
import { type JsonMap, pick, readInt, readText } from '../../lib_base/util/record_reader'

interface ImLogUploadCommandFields {
  readonly version: number
  readonly action: string
  readonly taskId: string
  readonly issuedAtMillis: number
}

/** Asks the app to upload its logs. Never shown. */
export class ImLogUploadCommand extends record<ImLogUploadCommandFields>() {
  static fromJson(json: JsonMap): ImLogUploadCommand {
    return new ImLogUploadCommand({
      version: readInt(json.version, 1),
      action: readText(json.action),
      taskId: readText(pick(json, 'taskId', 'task_id')),
      issuedAtMillis: readInt(pick(json, 'issuedAtMillis', 'issued_at_millis')),
    })
  }

  /**
   * Case and outer blanks don't matter: ' request_upload ' counts. Any other action, an empty one
   * included, gives false.
   */
  get isRequestUpload(): boolean {
    return this.action.trim().toUpperCase() === 'REQUEST_UPLOAD'
  }

  toJson(): JsonMap {
    const { version, action, taskId, issuedAtMillis } = this
    return { version, action, taskId, issuedAtMillis }
  }
}
