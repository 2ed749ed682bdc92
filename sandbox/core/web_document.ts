import { isOwnFile } from './own_files'
import bridge from './page_bridge.js?raw'

interface WebDocument {
  readonly title: string
  /** HTML. What users wrote goes through `escapeHtml`. */
  readonly body: string
  readonly script?: string
}

/** A page that opens inside the app, with its script channel. */
export const webDocument = ({ title, body, script = '' }: WebDocument): string => `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<title>${escapeHtml(title)}</title>
<link rel="icon" href="data:,">
<script>${bridge}</script>
<style>${style}</style>
</head>
<body>${body}<script type="module">${script}</script></body>
</html>`

/** A page's script: each form sends its `data-…` and fields with the name of the pressed button, and the page is shown anew. */
export const sendsForms = (path: string): string => `
for (const form of document.forms) form.onsubmit = async (event) => {
  event.preventDefault()
  await fetch(${JSON.stringify(path)}, {
    method: 'POST', headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...form.dataset, ...Object.fromEntries(new FormData(form)), action: event.submitter.name }),
  })
  location.reload()
}`

/** A page's script: `postAsUser` speaks to the back end for who is signed in. Without an answer it gives an empty object. */
export const postsAsUser = `
const postAsUser = (path, body = {}) => {
  const token = decodeURIComponent(/vt_app_token=([^;]*)/.exec(document.cookie)?.[1] ?? '')
  const headers = { Authorization: token, 'Content-Type': 'application/json' }
  return fetch(path, { method: 'POST', headers, body: JSON.stringify(body) })
    .then((reply) => reply.json())
    .catch(() => ({}))
}`

/** What a link shows that leads nowhere. */
export const missingPage = (title = '页面不存在') =>
  webDocument({ title, body: `<h1>${escapeHtml(title)}</h1><p class="hint">这个链接可能已经失效</p>` })

/** What users have sent along as a proof. Each picture opens whole. */
export const showEvidence = (urls: readonly string[]): string =>
  urls
    .map(escapeHtml)
    .map((url) => `<a href="${url}"><img class="small" src="${url}" alt="凭证"></a>`)
    .join('')

/** What a user sent in: a text, a picture or a recording. */
export function showSent(value: string): string {
  const text = escapeHtml(value)
  if (!isOwnFile(value)) return text && `<p>${text}</p>`
  const isPicture = /\.(webp|png|jpe?g|gif)$/.test(value)
  return isPicture ? showEvidence([value]) : `<p><audio controls src="${text}"></audio></p>`
}

export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"']/g, (mark) => `&#${mark.charCodeAt(0)};`)

const style = `
:root { color-scheme: light }
* { box-sizing: border-box }
body { margin: 0; padding: 20px 20px 40px; background: #fff; color: #2d3436; font: 15px/1.75 "PingFang SC", "Noto Sans CJK SC", "Microsoft YaHei", system-ui, sans-serif; -webkit-text-size-adjust: 100% }
@supports not (-webkit-hyphens: none) { body { text-wrap: pretty } }
h1 { margin: 4px 0 4px; font-size: 22px; line-height: 1.35 }
h2 { margin: 26px 0 6px; font-size: 16px }
p { margin: 8px 0 }
.hint { color: #8a939b; font-size: 13px }
.card { margin: 16px 0; padding: 16px 18px; border-radius: 14px; background: #f5f8f7 }
.button { display: block; width: 100%; height: 50px; margin: 16px 0 0; border: 0; border-radius: 12px; background: linear-gradient(90deg, #23c562, #7de02d, #1ddfb3); color: #fff; font: inherit; font-size: 16px; font-weight: 700; cursor: pointer }
a { color: #1fae62; font-weight: 600; text-decoration: none }
img { display: block; width: 100%; border-radius: 14px }
img.small { display: inline-block; width: 96px; margin-right: 8px }
.field { width: 100%; height: 44px; margin-top: 8px; padding: 0 12px; border: 1px solid #dfe5e8; border-radius: 10px; background: #fff; font: inherit }
.button.plain { background: #f2f4f7; color: #5d6770 }
.button:disabled { background: #e6ebee; color: #9aa4ad }
summary { display: flex; align-items: center; justify-content: space-between; gap: 12px; padding: 12px 0; font-weight: 600; cursor: pointer; list-style: none }
summary::-webkit-details-marker { display: none }
summary::after { flex: none; width: 8px; height: 8px; margin: -4px 4px 0; border: solid #b4bac2; border-width: 0 1.8px 1.8px 0; content: ''; transform: rotate(45deg); transition: transform 160ms }
details[open] summary::after { margin-top: 4px; transform: rotate(225deg) }
details { border-bottom: 1px solid #edf0f2 }
details p { margin: 0 0 14px; color: #636e72 }
`
