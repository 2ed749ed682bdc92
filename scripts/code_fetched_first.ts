import type { Plugin } from 'vite'

/**
 * Firefox, and Chromium before 156, never import a file again that a bad line has lost once. There, files are fetched
 * first, which can be repeated, and then imported from the browser's cache.
 */
const fetchedFirst = `
const remembersLosses = /Firefox|Chrome\\/(\\d\\d|1[0-4]\\d|15[0-5])\\./.test(navigator.userAgent)
const fetched = {}
const fetchCode = async (file) => {
  // The files that the page itself links are there already.
  if (document.querySelector('link[href="/' + file + '"]')) return
  const answer = await fetch('/' + file)
  if (!answer.ok) throw new TypeError('Failed to fetch ' + file)
  await answer.arrayBuffer()
}
const fetchOnce = (file) =>
  (fetched[file] ??= fetchCode(file).catch((error) => {
    delete fetched[file]
    throw error
  }))
export const __vitePreload = async (load, files = [], importer) => {
  if (remembersLosses) await Promise.all(files.map(fetchOnce))
  return importFiles(load, files, importer)
}
`

export const codeFetchedFirst: Plugin = {
  name: 'code-fetched-first',
  apply: 'build',
  // Otherwise a file that needs no others wouldn't be listed, and so not fetched first.
  config: () => ({
    build: {
      modulePreload: { resolveDependencies: (file, needed) => (needed.length > 0 ? needed : [file]) },
    },
  }),
  transform: {
    filter: { id: /^\0vite\/preload-helper/ },
    handler: (code) => code.replace('export const __vitePreload =', 'const importFiles =') + fetchedFirst,
  },
}
