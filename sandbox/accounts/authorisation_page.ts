import type { IncomingMessage } from 'node:http'
import { escapeHtml } from '../core/web_document'
import type { OutsideLogins, OutsidePerson, OutsidePlatform } from './outside_logins'

/** How each platform looks, and what its kit reports. */
const platforms = {
  wechat: {
    name: '微信',
    color: '#07c160',
    granted: (code: string) => ({ type: 'auth', errCode: 0, code }),
    refused: { type: 'auth', errCode: -4 },
  },
  qq: {
    name: 'QQ',
    color: '#1296f0',
    granted: (accessToken: string, openid: string) => ({ type: 'login', ret: 0, accessToken, openid }),
    refused: { type: 'login', ret: -2 },
  },
  douyin: {
    name: '抖音',
    color: '#fe2c55',
    granted: (authCode: string) => ({ code: 0, grantedPermission: 'user_info', authCode }),
    refused: { code: -2 },
  },
} as const

/** Another platform's page that asks whether the app may know who the user is. */
export function authorisationPage(
  platform: OutsidePlatform,
  logins: OutsideLogins,
  request: IncomingMessage,
): string {
  const { name, color, granted, refused } = platforms[platform]
  const { searchParams, hostname } = new URL(request.url ?? '/', `http://${request.headers.host}`)
  const state = searchParams.get('state') ?? ''
  const app = searchParams.get('app') ?? ''
  // Only the app of the same phone hears the answer.
  if (new URL(app).hostname !== hostname) throw new Error(`authorisation for another origin: ${app}`)
  const answer = (fields: object) => escapeHtml(JSON.stringify({ ...fields, state }))
  const row = (person: OutsidePerson & { isKnown: boolean }) => `
    <button data-answer="${answer(granted(logins.grant(platform, person), person.id))}">
      <img src="${escapeHtml(app + person.avatar)}" alt="">
      <b>${escapeHtml(person.nickname)}</b>
      <small>${person.isKnown ? '已有玩伴账号' : '首次登录'}</small>
    </button>`
  return `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width,initial-scale=1,user-scalable=no">
<title>${name}授权</title>
<style>
*{box-sizing:border-box;-webkit-tap-highlight-color:transparent}
body{margin:0;min-height:100vh;display:flex;flex-direction:column;background:#f4f5f7;color:#1f2329;
font:15px/1.4 "PingFang SC","Source Han Sans SC","Noto Sans CJK SC",system-ui,sans-serif;user-select:none}
header{padding:36px 24px 28px;text-align:center;color:#fff;background:${color}}
h1{margin:0 0 6px;font-size:20px;font-weight:600}
p{margin:0;font-size:13px;opacity:.85}
main{margin:-12px 16px 0;border-radius:14px;background:#fff;overflow:hidden}
h2{margin:0;padding:16px 16px 8px;font-size:13px;font-weight:400;color:#8a9099}
button{appearance:none;border:0;background:none;font:inherit;color:inherit;cursor:pointer}
main button{display:flex;align-items:center;gap:12px;width:100%;height:64px;padding:0 16px;text-align:left}
main button:active{background:#f4f5f7}
img{width:44px;height:44px;border-radius:50%;background:#eee}
b{flex:1;font-weight:500}
small{color:#8a9099;font-size:12px}
footer{padding:20px 16px 32px;text-align:center}
footer button{height:44px;padding:0 40px;color:#576b95;font-size:16px}
</style>
<header><h1>${name}授权登录</h1><p>玩伴 申请获得你的昵称、头像</p></header>
<main><h2>选择一个测试账号并同意</h2>${logins.accountsAt(platform).map(row).join('')}</main>
<footer><button data-answer="${answer(refused)}">拒绝</button></footer>
<script>
document.addEventListener('click', (event) => {
  const chosen = event.target.closest('[data-answer]')
  if (chosen) parent.postMessage(JSON.parse(chosen.dataset.answer), ${JSON.stringify(app).replace(/</g, '\\u003c')})
})
</script></html>`
}
