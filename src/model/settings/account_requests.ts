import type { JsonMap } from '../../lib_base/util/record_reader'
import { withoutBlank } from '../auth/base_req'
import type { ThirdPartyLoginResult } from '../auth/third_party_login_result'
import { LoginType } from '../user/user_enums'

/** What another platform gave to prove who the user is there. */
export const bindThirdPartyReq = (type: LoginType, proof: ThirdPartyLoginResult): JsonMap => ({
  type: LoginType[type],
  ...withoutBlank({
    code: proof.code.trim(),
    accessToken: proof.accessToken.trim(),
    openId: proof.openId.trim(),
    identity_token: proof.identityToken.trim(),
    user_identifier: proof.userIdentifier.trim(),
  }),
})
