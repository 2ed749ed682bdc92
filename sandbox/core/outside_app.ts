import { ApiError, RawReply } from './api'
import type { Sandbox } from './sandbox'
import { escapeHtml } from './web_document'

/** A page of another app, such as one that pays or signs in. It is of another origin, as that app would be. */
interface OutsidePage {
  readonly title: string
  /** Below the title. */
  readonly hint: string
  readonly color: string
  /** HTML. A button with `answering(…)` goes back to our app. */
  readonly body: string
}

type Render = (query: URLSearchParams, app: string) => OutsidePage

export function outsideApp(sandbox: Sandbox, path: string, render: Render): void {
  // The app knows only its own address; from there the way leads to the other origin.
  sandbox.api.guest('GET', path, ({ request, query, origin }) => {
    const page = `${path}?${new URLSearchParams({ ...query, app: origin })}`
    return new RawReply('', { Location: sandbox.webUrl(request, page) }, 302)
  })
  sandbox.webPage(path, (request) => {
    const { searchParams, hostname } = new URL(request.url ?? '/', `http://${request.headers.host}`)
    const app = searchParams.get('app') ?? ''
    // Only the app of the same phone hears the answer, and no page on another port.
    if (app !== new URL(`http://${hostname}:${sandbox.appPort}`).origin)
      throw new ApiError(400, '来源应用不正确')
    return documentOf(render(searchParams, app), app)
  })
}

/** What our app hears when the button is tapped; before that, the back end hears the report. */
export const answering = (answer: object, report?: object): string =>
  `data-answer="${escapeHtml(JSON.stringify(answer))}"${
    report ? ` data-report="${escapeHtml(JSON.stringify(report))}"` : ''
  }`

const documentOf = ({ title, hint, color, body }: OutsidePage, app: string) => `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width,initial-scale=1,user-scalable=no">
<title>${title}</title>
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
.sum{padding:28px 16px 24px;text-align:center;font-size:36px;font-weight:600}
.sum small{display:block;margin-top:6px;font-size:13px;font-weight:400}
main .pay{justify-content:center;width:calc(100% - 32px);height:48px;margin:0 16px 16px;border-radius:10px;color:#fff;background:${color}}
main .pay:active{background:${color};opacity:.85}
</style>
<header><h1>${title}</h1><p>${hint}</p></header>
${body}
<script>
let isLeaving = false
document.addEventListener('click', async (event) => {
  const chosen = event.target.closest('[data-answer]')
  if (!chosen || isLeaving) return
  isLeaving = true
  const { answer, report } = chosen.dataset
  const headers = { 'Content-Type': 'application/json' }
  try {
    if (report) await fetch('/api' + location.pathname, { method: 'POST', headers, body: report })
  } catch {
    isLeaving = false
    document.querySelector('header p').textContent = '网络异常，请重试'
    return
  }
  parent.postMessage(JSON.parse(answer), ${JSON.stringify(app).replace(/</g, '\\u003c')})
})
</script></html>`
