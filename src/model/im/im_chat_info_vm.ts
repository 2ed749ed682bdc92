import { record } from '../../lib_base/util/record'
import {
  byText,
  type JsonMap,
  readOptionalTruth,
  readOptionalWhole,
  readTruth,
  strictTruth,
} from '../../lib_base/util/record_reader'
import type { UserRole } from '../user/user_enums'
import { readChatRoles } from './im_chat_profile'

interface ImChatInfoFields {
  /** The signed-in user may not write here. */
  readonly banSendMsg: boolean
  readonly showInput: boolean
  /** The signed-in user has blocked the other one; absent when the back end doesn't say. */
  readonly isBlocked?: boolean
  readonly roles: ReadonlySet<UserRole>
  readonly csOnlineCount?: number
}

/** What the signed-in user may do in a chat. */
export class ImChatInfoVm extends record<ImChatInfoFields>() {
  /** Throws when the roles are something other than a list. */
  static fromJson(json: JsonMap): ImChatInfoVm {
    const { isBlocked } = json
    return new ImChatInfoVm({
      banSendMsg: readTruth(json.banSendMsg, false, byText(strictTruth)),
      showInput: readTruth(json.showInput, true, byText(strictTruth)),
      isBlocked: typeof isBlocked === 'number' ? undefined : readOptionalTruth(isBlocked, strictTruth),
      roles: readChatRoles(json.roles),
      csOnlineCount: readOptionalWhole(json.csOnlineCount),
    })
  }
}
