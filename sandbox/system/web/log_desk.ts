import { Accounts } from '../../accounts/accounts'
import { ApiError } from '../../core/api'
import type { Sandbox } from '../../core/sandbox'
import { escapeHtml, webDocument } from '../../core/web_document'
import { isOpenTask, LogTasks, logTaskStatuses } from '../log_tasks'

/** Where support asks for a user's logs and reads them. */
export function addLogDesk(sandbox: Sandbox): void {
  const accounts = sandbox.service(Accounts)
  const tasks = sandbox.service(LogTasks)
  const nameOf = (userId: string) => escapeHtml(accounts.nameOf(userId))

  sandbox.api.guest('POST', '/api/sandbox/log-tasks', ({ body }) => {
    const userId = String(body.userId)
    if (!accounts.find(userId)) throw new ApiError(404, '用户不存在')
    return tasks.request(userId)
  })

  sandbox.webPage('/desk/logs', () => {
    const list = tasks.all()
    return webDocument({
      title: '用户日志',
      body: `
<h1>用户日志</h1>
<p class="hint">应用打开时会立即上传日志，否则等到下次打开。</p>
<form><select name="userId" style="width:100%;height:46px;padding:0 12px;border:1px solid #dfe5e8;border-radius:10px;background:#fff;font:inherit">
${accounts
  .all()
  .map(({ userId }) => `<option value="${userId}">${nameOf(userId)}（${userId}）</option>`)
  .join('')}
</select><button class="button">索取日志</button></form>
${list
  .map(
    ({
      userId,
      status,
      createdAt,
      accessUrl,
      report,
    }) => `<div class="card"><b>${nameOf(userId)}</b> · ${logTaskStatuses[status].text}
<p class="hint">${escapeHtml(new Date(createdAt).toLocaleString('zh-CN'))}${
      status === 'FAILED' ? ` · ${escapeHtml(String(report?.errorMessage))}` : ''
    }</p>${status === 'SUCCESS' ? `<a href="${accessUrl}" download>下载 ${escapeHtml(String(report?.fileCount))} 个日志文件</a>` : ''}</div>`,
  )
  .join('')}`,
      script: `
document.forms[0].onsubmit = async (event) => {
  event.preventDefault()
  const userId = event.target.userId.value
  await fetch('/api/sandbox/log-tasks', {
    method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify({ userId }),
  })
  location.reload()
}
${list.some(isOpenTask) ? 'setTimeout(() => location.reload(), 3000)' : ''}`,
    })
  })
}
