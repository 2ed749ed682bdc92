import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, postsAsUser, webDocument } from '../core/web_document'

const LENGTH = 60

const first = [
  '给上周六带我赢了五局的打野：你说话的声音很好听',
  '谢谢那个听我哭了半小时、一句话都没嫌烦的人',
  '想对辅助说，你每次回头等我，我都看见了',
  '北川唱的那首老歌，我单曲循环了三天',
  '给未来的队友：别急，我在路上了',
  '今天也喜欢那个从不说“你别送了”的人',
]
const colours = ['#fff3d6', '#ffe6ee', '#e4f7ec', '#e6efff', '#f1e9ff', '#e0f6f7']

/** Notes without a name that everybody can read. */
export function addConfessionWall(sandbox: Sandbox): void {
  const notes = sandbox.world.value('confession_wall', () => first)

  sandbox.api.user('POST', '/api/v1/activities/confession-wall/notes', ({ body }) => {
    const note = String(body.text ?? '').trim()
    if (note === '' || [...note].length > LENGTH) throw new ApiError(400, `请写下 1 到 ${LENGTH} 个字`)
    // The same words come again when the answer was lost.
    notes.value = [note, ...notes.value.filter((other) => other !== note)].slice(0, 200)
  })

  sandbox.webPage('/activity/confession-wall', () =>
    webDocument({
      title: '告白墙',
      body: `
<h1>告白墙</h1>
<p class="hint">写给心里的那个人，不留名字</p>
<form id="write"><textarea required maxlength="${LENGTH}" rows="3" placeholder="想说的话…" aria-label="想说的话" style="display:block;width:100%;padding:14px;border:0;border-radius:14px;background:#f5f8f7;font:inherit;resize:none"></textarea>
<button class="button">贴上去</button></form>
<div style="columns:2;column-gap:12px;margin-top:24px">${notes.value
        .map(
          (note, at) =>
            `<p style="margin:0 0 12px;padding:14px;border-radius:14px;break-inside:avoid;background:${colours[(notes.value.length - at) % colours.length]}">${escapeHtml(note)}</p>`,
        )
        .join('')}</div>`,
      script: `${postsAsUser}
const form = document.getElementById('write')
form.onsubmit = async (event) => {
  event.preventDefault()
  const button = form.querySelector('button')
  button.disabled = true
  const text = form.querySelector('textarea').value
  const { code, msg = '没有成功，再试一次' } = await postAsUser('/api/v1/activities/confession-wall/notes', { text })
  if (code === 0) location.reload()
  else {
    button.textContent = msg
    setTimeout(() => { button.textContent = '贴上去'; button.disabled = false }, 2000)
  }
}`,
    }),
  )
}
