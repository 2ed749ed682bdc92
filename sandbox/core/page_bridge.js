// The web page's side of `IframeWebView`. The back end puts it at the top of every page that opens inside the app.
;(() => {
  if (window.parent === window) return
  const tell = (type, data) => window.parent.postMessage({ webView: type, ...data }, '*')
  const waiting = new Map()
  let lastId = 0
  const ask = (type, data) =>
    new Promise((answer) => {
      waiting.set(++lastId, answer)
      tell(type, { ...data, id: lastId })
    })
  addEventListener('message', ({ source, data }) => {
    if (source !== window.parent || !waiting.has(data?.webViewAnswer)) return
    waiting.get(data.webViewAnswer)(data.value)
    waiting.delete(data.webViewAnswer)
  })

  window.VeltranoWebViewBridge = { postMessage: (text) => tell('message', { text: String(text) }) }

  addEventListener('DOMContentLoaded', () => tell('progress', { percent: 70 }))
  addEventListener('load', () => tell('finished', { url: location.href, title: document.title }))
  addEventListener(
    'error',
    ({ target }) => {
      const url = target?.src ?? target?.href
      if (url) tell('resourceError', { code: -1, description: String(url).split('?')[0] })
    },
    true,
  )

  addEventListener('click', (event) => {
    const link = event.target.closest?.('a[href]')
    if (event.defaultPrevented || !link || link.download) return
    if (link.hash && link.href.split('#')[0] === location.href.split('#')[0]) return
    event.preventDefault()
    tell('navigate', { url: link.href })
  })

  // Photos come from the app's own picker.
  addEventListener('click', async (event) => {
    const input = event.target
    if (!(input instanceof HTMLInputElement) || input.type !== 'file') return
    event.preventDefault()
    const files = await ask('files', {
      acceptTypes: input.accept.split(','),
      multiple: input.multiple,
      capture: input.hasAttribute('capture'),
    })
    if (files.length === 0) return
    const chosen = new DataTransfer()
    for (const file of files) chosen.items.add(file)
    input.files = chosen.files
    for (const type of ['input', 'change']) input.dispatchEvent(new Event(type, { bubbles: true }))
  })

  // The page has no right to the devices. Once the user agrees, a frame of the same origin beside it has.
  const refused = () => new DOMException('Permission denied', 'NotAllowedError')
  const devicesFrame = () => {
    for (let at = 0; at < window.parent.length; at++) {
      try {
        if (window.parent[at].name === 'web_view_devices') return window.parent[at]
      } catch {
        // A frame of another origin doesn't tell its name, and is passed over.
      }
    }
    throw refused()
  }
  if (navigator.mediaDevices) {
    navigator.mediaDevices.getUserMedia = async (constraints = {}) => {
      const types = [constraints.video && 'camera', constraints.audio && 'microphone'].filter(Boolean)
      if (!(await ask('media', { types }))) throw refused()
      return devicesFrame().navigator.mediaDevices.getUserMedia(constraints)
    }
  }
})()
