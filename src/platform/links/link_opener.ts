/** Which apps may take an address: any but a browser, or any. */
export type LinkMode = 'externalNonBrowserApplication' | 'externalApplication'

/** Hands an address to another app. False when none took it. */
export type OpenLink = (url: string, mode: LinkMode) => Promise<boolean>

/** How long an outside app has to come to the front. */
const waitMs = 1500

export const openLink: OpenLink = (url, mode) => {
  const isWeb = /^https?:/i.test(url)
  if (isWeb) return Promise.resolve(mode === 'externalApplication' && openTab(url))
  // Such an address would run inside the app.
  if (/^\s*(javascript|data|blob|vbscript):/i.test(url)) return Promise.resolve(false)
  const link = document.createElement('a')
  link.href = url
  link.click()
  // Nothing tells whether an app took the address; but then this app goes to the background.
  return new Promise((answer) => {
    const done = (taken: boolean) => {
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', onHidden)
      window.removeEventListener('blur', onHidden)
      answer(taken)
    }
    const onHidden = () => done(true)
    const timer = setTimeout(() => done(false), waitMs)
    document.addEventListener('visibilitychange', onHidden)
    window.addEventListener('blur', onHidden)
  })
}

function openTab(url: string): boolean {
  const tab = window.open(url, '_blank')
  if (tab) tab.opener = null
  return tab !== null
}
