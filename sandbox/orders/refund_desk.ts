import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, sendsForms, showEvidence, webDocument } from '../core/web_document'
import { type Order, type RefundReasons, totalUnits } from './order'
import { Orders } from './orders'

/** Where whoever runs the sandbox plays customer service, and ends what buyer and companion couldn't settle. */
export function addRefundDesk(sandbox: Sandbox): void {
  const orders = sandbox.service(Orders)
  const nameOf = (userId: string) => escapeHtml(sandbox.service(Accounts).nameOf(userId))

  sandbox.api.guest('POST', '/api/sandbox/disputes', ({ body }) => {
    orders.settleDispute(readText(body.id), body.action === 'grant')
  })

  const text = (line: string) => `<p>${escapeHtml(line)}</p>`
  const side = (name: string, reasons?: RefundReasons) =>
    reasons
      ? text(`${name}：${reasons.reason}。${reasons.description}`) + showEvidence(reasons.evidenceUrls)
      : ''
  const card = (order: Order): string => {
    const refund = order.refunds.at(-1)
    return `<form class="card" data-id="${order.id}"><b>${nameOf(order.buyerId)} → ${nameOf(order.companionId)}</b>
${text(`${order.serviceItemName}，共${totalUnits(order)}单，退款${refund?.units}单、${refund?.amount}钻`)}
${side('买家', refund)}
${side('陪玩师', refund?.rejection)}
<button class="button" name="grant">退款给买家</button>
<button class="button" name="refuse">维持陪玩师的决定</button></form>`
  }

  sandbox.webPage('/desk/refunds', () =>
    webDocument({
      title: '退款纠纷',
      body: `<h1>退款纠纷</h1>
${orders.disputes().map(card).join('') || '<p class="hint">没有等待客服处理的退款。</p>'}`,
      script: sendsForms('/api/sandbox/disputes'),
    }),
  )
}
