import type { IncomingMessage } from 'node:http'
import { Accounts } from '../../accounts/accounts'
import { decode } from '../../core/address'
import type { Sandbox } from '../../core/sandbox'
import { escapeHtml, postsAsUser, webDocument } from '../../core/web_document'

/** Who a web page is shown to, by the cookie that the app gives it. */
function webUserId(sandbox: Sandbox, request: IncomingMessage): string | undefined {
  const [, token = ''] = /(?:^|; )vt_app_token=([^;]*)/.exec(request.headers.cookie ?? '') ?? []
  return sandbox.api.findSession(decode(token))?.userId
}

/** An activity that users sign up for on its own page. */
export function addPartyNight(sandbox: Sandbox): void {
  const accounts = sandbox.service(Accounts)
  // The first few residents aren't signed up yet: whoever tries the app out is likely one of them.
  const guests = sandbox.world.value('party_night', (): readonly string[] =>
    accounts
      .all()
      .slice(10, 47)
      .map(({ userId }) => userId),
  )

  sandbox.api.user('POST', '/api/v1/activities/party-night/guests', ({ userId }) => {
    if (!guests.value.includes(userId)) guests.value = [...guests.value, userId]
    return { count: guests.value.length }
  })

  sandbox.webPage('/activity/party-night', (request) => {
    const userId = webUserId(sandbox, request)
    const name = (userId && accounts.find(userId)?.nickname) || ''
    const isGuest = userId !== undefined && guests.value.includes(userId)
    const label = isGuest ? '已报名，周六见' : userId ? '我要报名' : '登录后即可报名'
    return webDocument({
      title: '周六开黑夜',
      body: `
<img src="/media/banners/party-night-wide.webp" alt="" style="margin-bottom:18px">
<h1>${name ? `${escapeHtml(name)}，` : ''}周六一起开黑</h1>
<p class="hint">每周六 20:00 · 官方语音房</p>
<div class="card">随机组队，五局三胜。赢一局得 20 钻石，全勤再送限定头像框。<br>已有 <b id="count">${guests.value.length}</b> 人报名。</div>
<button class="button" id="join" ${isGuest || !userId ? 'disabled' : ''}>${label}</button>
<button class="button plain" onclick="VeltranoWebViewBridge.postMessage('close')">下次再说</button>`,
      script: `${postsAsUser}
const join = document.getElementById('join')
join.onclick = async () => {
  join.disabled = true
  const { code, data } = await postAsUser('/api/v1/activities/party-night/guests')
  join.disabled = code === 0
  join.textContent = code === 0 ? '已报名，周六见' : '没有成功，再试一次'
  if (code === 0) document.getElementById('count').textContent = data.count
}`,
    })
  })
}
