/*
 * Serves the two web pages around a withdrawal, with the guest calls that their forms send. On the
 * first, a user agrees to the signing of an account, found by the token in the address. On the
 * second, open withdrawals appear as cards to be paid or rejected. Both only pass the decision on
 * to WithdrawAccounts or Withdrawals.
 */
import { Accounts } from '../accounts/accounts'
import { pathOf } from '../core/address'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, missingPage, sendsForms, webDocument } from '../core/web_document'
import { yuanText } from './income'
import { accountTypes, WithdrawAccounts } from './withdraw_accounts'
import { type Withdrawal, Withdrawals } from './withdrawals'

/** Where users sign for an account, and where whoever runs the sandbox pays withdrawals or refuses them. */
export function addWithdrawPages(sandbox: Sandbox): void {
  const accounts = sandbox.service(WithdrawAccounts)
  const withdrawals = sandbox.service(Withdrawals)

  sandbox.api.guest('POST', '/api/outside/withdraw-sign', ({ body }) => accounts.sign(String(body.token)))
  sandbox.webPage('/withdraw-sign', (request) => {
    // The token is the last part of the path, as signUrlOf in withdraw_api.ts builds it.
    const account = accounts.findByToken(pathOf(request).split('/').at(-1) ?? '')
    if (!account) return missingPage()
    const { signToken, isSigned, type, accountNo, realName } = account
    // Shown only until the account is signed; afterwards the page says so instead of offering the
    // button again.
    const form = `<form data-token="${signToken}"><button class="button" name="sign">同意并签约</button></form>`
    return webDocument({
      title: '提现签约',
      body: `<h1>提现签约</h1><p class="hint">本地模拟的签约服务</p>
<div class="card"><b>${accountTypes[type]}</b><p>${escapeHtml(`${accountNo}　${realName}`)}</p></div>
<p>签约后，平台可将你的收入结算到以上账户。</p>
${isSigned ? '<h2>签约成功，请返回应用</h2>' : form}`,
      script: sendsForms('/api/outside/withdraw-sign'),
    })
  })

  sandbox.api.guest('POST', '/api/sandbox/withdrawals', ({ body }) => {
    const id = String(body.id)
    // A rejection gives this fixed reason, which the user then reads in the notice and in the
    // record's remark.
    if (body.action === 'pay') withdrawals.pay(id)
    else withdrawals.reject(id, '收款账户信息有误')
  })
  // The data-id and the button names match the id and action that the handler above reads, so
  // rename them together.
  const card = ({ id, userId, fen, account }: Withdrawal): string => {
    const name = escapeHtml(sandbox.service(Accounts).nameOf(userId))
    return `<form class="card" data-id="${id}"><b>${name} · ¥${yuanText(fen)}</b>
<p>${escapeHtml(`${accountTypes[account.type]}　${account.accountNo}　${account.realName}`)}</p>
<button class="button" name="pay">打款</button><button class="button plain" name="reject">拒绝</button></form>`
  }
  // The minute promised in the hint is three steps of STEP_MS in withdrawals.ts, 3 × 20 seconds.
  sandbox.webPage('/desk/withdrawals', () =>
    webDocument({
      title: '提现审核',
      body: `<h1>提现审核</h1><p class="hint">无人处理时，一分钟后自动打款。</p>
${withdrawals.open().map(card).join('') || '<p class="hint">没有等待处理的提现。</p>'}`,
      script: sendsForms('/api/sandbox/withdrawals'),
    }),
  )
}
