import { jsonRecord, truth } from '../../lib_base/util/json_record'

/** What the account may not do. */
export class BanInfo extends jsonRecord({
  banLogin: truth('banLogin', 'ban_login'),
  banRecharge: truth('banRecharge', 'ban_recharge'),
  banOrder: truth('banOrder', 'ban_order'),
  banSendMsg: truth('banSendMsg', 'ban_send_msg'),
}) {
  toJson() {
    return { ...this }
  }
}
