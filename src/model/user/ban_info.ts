import { record } from '../../lib_base/util/record'
import { type JsonMap, pick, readTruth } from '../../lib_base/util/record_reader'

interface BanInfoFields {
  readonly banLogin: boolean
  readonly banRecharge: boolean
  readonly banOrder: boolean
  readonly banSendMsg: boolean
}

/** What the account may not do. */
export class BanInfo extends record<BanInfoFields>() {
  static fromJson(json: JsonMap): BanInfo {
    return new BanInfo({
      banLogin: readTruth(pick(json, 'banLogin', 'ban_login')),
      banRecharge: readTruth(pick(json, 'banRecharge', 'ban_recharge')),
      banOrder: readTruth(pick(json, 'banOrder', 'ban_order')),
      banSendMsg: readTruth(pick(json, 'banSendMsg', 'ban_send_msg')),
    })
  }

  toJson() {
    const { banLogin, banRecharge, banOrder, banSendMsg } = this
    return { banLogin, banRecharge, banOrder, banSendMsg }
  }
}
