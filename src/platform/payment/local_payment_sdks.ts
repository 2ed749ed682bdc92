import { EventStream } from '../../lib_base/util/event_stream'
import { openOutsideApp, type ShowOver } from '../outside_app/outside_app'
import type { WechatResponse } from '../third_party_login/login_sdks'
import type { AlipaySdk, WechatPaySdk } from './payment_sdks'

/** The payment apps as pages of the sandbox, which answer as the real ones do. Who only goes back has cancelled. */

export function localWechatPay(show: ShowOver): WechatPaySdk {
  const responses = new EventStream<WechatResponse>()
  return {
    responses,
    registerApp: async () => true,
    isInstalled: async () => true,
    async pay({ prepayId, sign }) {
      void openOutsideApp(show, 'wechat-pay', { order: prepayId, sign }).then((answer) => {
        const errCode = answer ? answer.errCode : -2
        // Whoever stays in the other app leaves this one without a word.
        if (typeof errCode === 'number') responses.emit({ type: 'pay', errCode })
      })
      return true
    },
  }
}

export function localAlipay(show: ShowOver): AlipaySdk {
  return {
    async registerApp() {},
    async pay(orderString) {
      const order = new URLSearchParams(orderString)
      const query = { order: order.get('out_trade_no') ?? '', sign: order.get('sign') ?? '' }
      return (await openOutsideApp(show, 'alipay', query)) ?? { resultStatus: '6001', memo: '' }
    },
  }
}
