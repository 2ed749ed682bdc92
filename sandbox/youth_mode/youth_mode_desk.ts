/*
 * Lists the users who have a youth mode password, each with a button that clears it. The page and
 * its guest call share no state but the accounts, so the list is read anew for each request.
 */
import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, sendsForms, webDocument } from '../core/web_document'

/** Where support lifts youth mode for who has forgotten the password. */
export function addYouthModeDesk(sandbox: Sandbox): void {
  const accounts = sandbox.service(Accounts)

  // Asks for no password, unlike the user's own call, which switches off only with the one that
  // was set.
  sandbox.api.guest('POST', '/api/sandbox/youth-mode', ({ body }) => {
    accounts.update(readText(body.user), { youthModePassword: '' })
  })

  sandbox.webPage('/desk/youth-mode', () => {
    const cards = accounts
      .all()
      .filter(({ youthModePassword }) => youthModePassword)
      .map(
        ({ userId, nickname }) => `<form class="card" data-user="${userId}">
<b>${escapeHtml(nickname)}</b>（${userId}）<button class="button">解除</button></form>`,
      )
    return webDocument({
      title: '青少年模式',
      body: `<h1>青少年模式</h1><p class="hint">忘记密码的用户：解除后，在应用里输入任意密码即可关闭。</p>
${cards.join('') || '<p class="hint">没有人开启青少年模式。</p>'}`,
      script: sendsForms('/api/sandbox/youth-mode'),
    })
  })
}
