import { readdirSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { resolve } from 'node:path'
import { API } from 'typescript/sync'

/** The oldest browsers that the app supports, as the README says. */
const oldest = { chrome_android: 107, webview_android: 107, firefox_android: 134, safari_ios: 18.2 }
/** What else may be missing: the app does without it. */
const harmless = ['HTMLVideoElement.playsInline', 'Navigator.permissions', 'imageSmoothingQuality']

const { api, javascript } = createRequire(import.meta.url)('@mdn/browser-compat-data')
const classes = { ...api, ...javascript.builtins }
const fills = readFileSync('src/assets/startup/older_browser.js', 'utf8')

/**
 * What the app uses though one of its oldest browsers lacks it, such as "URL.canParse": without a fill, and without the
 * "?." of who can do without.
 */
export function findTooNew() {
  const tooNew = namesOfTooNew()
  const words = new Set([...tooNew].map((name) => name.replace(/.*\./, '')))
  const compiler = new API()
  const [{ checker }] = compiler.createSnapshot({ openFiles: [resolve('src/main.tsx')] }).getProjects()
  const faults = []
  for (const entry of readdirSync('src', { recursive: true })) {
    if (!/\.tsx?$/.test(entry) || /\.test\.|fake_|testing/.test(entry)) continue
    const file = resolve('src', entry)
    const used = [...readFileSync(file, 'utf8').matchAll(/\b[a-z]\w*\b(?!\?\.)/gi)]
    const places = used.filter(([word]) => words.has(word)).map(({ index }) => index)
    for (const symbol of places.length > 0 ? checker.getSymbolAtPosition(file, places) : []) {
      const name = symbol?.declarations.map(nameOf).find((each) => tooNew.has(each))
      if (name && !fills.includes(symbol.name)) faults.push(`src/${entry}: older browsers have no ${name}`)
    }
  }
  compiler.close()
  return faults
}

/**
 * Of a class that is missing as a whole only its own name: whoever uses one has to get it first. A function that is too
 * new in every class stands without a class, too, since the compiler declares some apart from theirs.
 */
function namesOfTooNew() {
  const names = []
  const known = new Set()
  for (const [owner, { __compat, ...members }] of Object.entries(classes)) {
    if (isTooNew({ __compat })) names.push(owner)
    else
      for (const [member, support] of Object.entries(members)) {
        const name = member.replace('_static', '')
        if (isTooNew(support)) names.push(`${owner}.${name}`, name)
        else known.add(name)
      }
  }
  return new Set(names.filter((name) => !harmless.includes(name) && !known.has(name)))
}

function isTooNew({ __compat }) {
  return Object.entries(__compat ? oldest : {}).some(([browser, version]) => {
    const ways = [__compat.support[browser]].flat().filter(({ flags, prefix }) => !flags && !prefix)
    return !ways.some(
      ({ version_added }) => Number.parseFloat(String(version_added).replace('≤', '')) <= version,
    )
  })
}

/** The browser's own things are declared in the compiler's libraries. */
function nameOf(declaration) {
  if (!/\/lib\.[^/]+$/.test(declaration.path)) return undefined
  const node = declaration.resolve()
  let owner = node.parent
  while (owner && !owner.name) owner = owner.parent
  const name = owner?.name.text.replace('Readonly', '') ?? ''
  return name in classes ? `${name}.${node.name.text}` : node.name.text
}
