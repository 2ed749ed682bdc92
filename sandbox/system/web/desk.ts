import { isMap } from '../../../src/lib_base/util/record_reader'
import { ApiError } from '../../core/api'
import type { Sandbox } from '../../core/sandbox'
import { escapeHtml, webDocument } from '../../core/web_document'
import type { Value } from '../../core/world'

/** Where whoever runs the sandbox changes what the back end publishes. */
export function addDesk(sandbox: Sandbox, parts: Readonly<Record<string, Value<object>>>): void {
  sandbox.webPage('/desk', () =>
    webDocument({
      title: '后台',
      body: `
<h1>后台</h1>
<p class="hint">改动立即保存，应用下次启动或刷新页面时生效。<a href="/desk/logs">查看用户日志</a> · <a href="/desk/refunds">处理退款纠纷</a> · <a href="/desk/withdrawals">审核提现</a> · <a href="/desk/rooms">语音房黑名单</a> · <a href="/desk/youth-mode">青少年模式</a> · <a href="/desk/profiles">审核资料</a> · <a href="/desk/companions">审核陪玩师</a> · <a href="/desk/reports">举报与反馈</a></p>
${Object.entries(parts)
  .map(
    ([name, { value }]) => `<form data-name="${name}"><h2>${name}</h2>
<textarea spellcheck="false" rows="12" style="width:100%;padding:12px;border:1px solid #dfe5e8;border-radius:10px;font:13px/1.6 ui-monospace,monospace">${escapeHtml(JSON.stringify(value, null, 2))}</textarea>
<button class="button">保存</button></form>`,
  )
  .join('')}`,
      script: `
for (const form of document.forms) form.onsubmit = async (event) => {
  event.preventDefault()
  const button = form.querySelector('button')
  const reply = await fetch('/api/sandbox/desk/' + encodeURIComponent(form.dataset.name), {
    method: 'PUT', headers: { 'Content-Type': 'application/json' }, body: form.querySelector('textarea').value,
  })
  const { code, msg } = await reply.json()
  button.textContent = code === 0 ? '已保存' : msg
  setTimeout(() => { button.textContent = '保存' }, 2000)
}`,
    }),
  )
  sandbox.api.guest('PUT', '/api/sandbox/desk/:name', ({ params, body }) => {
    const part = Object.hasOwn(parts, params.name ?? '') ? parts[params.name ?? ''] : undefined
    if (!part) throw new ApiError(404, '没有这一项')
    const wrong = Object.keys(body).length === 0 ? '内容' : misfit(body, part.value)
    if (wrong) throw new ApiError(400, `${wrong} 的格式不正确`)
    part.value = { ...part.value, ...body }
  })
}

/** The first field of another kind than the one that the back end works with; undefined when all fit. */
function misfit(value: unknown, present: unknown, name = ''): string | undefined {
  if (Array.isArray(value) && Array.isArray(present))
    return firstOf(value.map((item, at) => misfit(item, present[0] ?? {}, `${name}[${at}]`)))
  if (isMap(value) && isMap(present)) {
    const known = Object.entries(value).filter(([key]) => Object.hasOwn(present, key))
    return firstOf(known.map(([key, part]) => misfit(part, present[key], name ? `${name}.${key}` : key)))
  }
  return typeof value === typeof present && typeof value !== 'object' ? undefined : name
}

const firstOf = (names: readonly (string | undefined)[]) => names.find((name) => name !== undefined)
