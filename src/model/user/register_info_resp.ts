import { jsonRecord, text } from '../../lib_base/util/json_record'

/** What the back end suggests for a new account. */
export class RegisterInfoResp extends jsonRecord({ nickname: text(), avatar: text() }) {}
