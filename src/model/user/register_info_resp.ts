import { record } from '../../lib_base/util/record'
import { type JsonMap, readText } from '../../lib_base/util/record_reader'

interface RegisterInfoFields {
  readonly nickname: string
  readonly avatar: string
}

/** What the back end suggests for a new account. */
export class RegisterInfoResp extends record<RegisterInfoFields>() {
  static fromJson(json: JsonMap): RegisterInfoResp {
    return new RegisterInfoResp({ nickname: readText(json.nickname), avatar: readText(json.avatar) })
  }
}
