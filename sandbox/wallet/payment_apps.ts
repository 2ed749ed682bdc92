import { answering, outsideApp } from '../core/outside_app'
import type { Sandbox } from '../core/sandbox'
import { type Channel, type Recharge, Recharges, whyClosed } from './recharges'

/** How each payment app looks, and what its kit reports. */
const apps = {
  wechat: {
    path: '/outside/wechat-pay',
    name: '微信支付',
    color: '#07c160',
    paid: { errCode: 0 },
    cancelled: { errCode: -2 },
    silent: {},
    failed: { errCode: -1 },
  },
  alipay: {
    path: '/outside/alipay',
    name: '支付宝',
    color: '#1677ff',
    paid: { resultStatus: '9000', memo: '' },
    cancelled: { resultStatus: '6001', memo: '' },
    silent: { resultStatus: '8000', memo: '' },
    failed: { resultStatus: '4000', memo: '订单已关闭' },
  },
} as const

const text = (value: unknown) => (typeof value === 'string' ? value : '')

/** The payment apps, where nobody pays real money. */
export function openPaymentApps(sandbox: Sandbox): void {
  const recharges = sandbox.service(Recharges)
  for (const [channel, { path, name, color }] of Object.entries(apps)) {
    outsideApp(sandbox, path, (query) => {
      const order = recharges.signed(query.get('order') ?? '', query.get('sign') ?? '')
      const body = bodyOf(order, channel as Channel)
      return { title: '本地模拟支付', hint: `${name} · 不会产生真实扣款`, color, body }
    })
    sandbox.api.guest('POST', `/api${path}`, ({ body }) => {
      recharges.pay(recharges.signed(text(body.order), text(body.sign)), body.isLate === true)
    })
  }
}

function bodyOf({ id: order, sign, offer, status, paidAt }: Recharge, channel: Channel): string {
  const { paid, cancelled, silent, failed } = apps[channel]
  const sum = `<div class="sum">¥${(offer.fen / 100).toFixed(2)}<small>${offer.diamonds + offer.gift} 钻石</small></div>`
  const refusal = whyClosed[status]
  if (paidAt || refusal) {
    const back = answering(paidAt ? paid : failed)
    return `<main>${sum}<button class="pay" ${back}>${paidAt ? '已支付' : refusal}，返回</button></main>`
  }
  return `<main>${sum}<button class="pay" ${answering(paid, { order, sign })}>支付</button></main>
<footer>
<button ${answering(cancelled)}>取消</button>
<button ${answering(silent, { order, sign, isLate: true })}>不返回</button>
<p>不返回：已付款，但应用等不到结果，稍后到账</p>
</footer>`
}
