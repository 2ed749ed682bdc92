import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, resolve } from 'node:path'
import { findTooNew } from './check_browsers.mjs'

/** Bottom first: a file imports from its own layer and those before it. */
const layers = [
  'assets',
  'platform',
  'lib_base',
  'model',
  'config',
  'service',
  'manager',
  'logic',
  'routers',
  'page',
  'main',
  'dev',
]
/** For the platform and the sandbox too: plain helpers, and what the two ends of a line say to each other. */
const openToAll = ['lib_base/util/', 'lib_base/log/', 'platform/rtc/local/rtc_signals']

/** What stands beside the code for its tests, and never reaches users. */
const isForTests = (path) => /\/(fake_|testing\/)\w+(\.ts)?$/.test(path)

/** What every feature exports by the same name, to be found by it. */
const conventions = ['routes', 'samples', 'install']

const faults = []
/** For each file, the ones that it imports at its start: neither types nor what is loaded later. */
const needs = new Map()
/** Pages and sheets that can be opened by name, with the file that declares them, and those that a route leads to. */
const named = new Map()
const routed = new Set()
for (const folder of ['src', 'sandbox']) {
  const exportedBy = new Map()
  for (const entry of readdirSync(folder, { recursive: true })) {
    const file = join(folder, entry).replaceAll('\\', '/')
    if (file.endsWith('.css') && /\* \+ \*/.test(readFileSync(file, 'utf8'))) {
      faults.push(
        `${file}: "* + *" styles everything anew beside whatever comes or goes; take :not(:first-child)`,
      )
    }
    if (!/\.tsx?$/.test(file) || /\.test\.tsx?$/.test(file)) continue
    const imports = importsOf(file)
    needs.set(
      withoutEnding(file),
      imports.filter(({ isLate, isType }) => !isLate && !isType).map(({ path }) => withoutEnding(path)),
    )
    for (const imported of imports) {
      const fault = faultOf(file, imported)
      if (fault) faults.push(`${file} imports ${imported.path}: ${fault}`)
    }
    for (const name of exportsOf(file)) {
      const other = exportedBy.get(name) ?? file
      exportedBy.set(name, other)
      if (other !== file)
        faults.push(`${file} exports ${name}, as ${other} does: who imports it may get the wrong one`)
    }
    for (const [name, sheet] of missingClassesOf(file))
      faults.push(`${file}: ${sheet} has no class "${name}"`)
    const source = readFileSync(file, 'utf8')
    if (/interface Named(Pages|Sheets) /.test(source))
      for (const [, name] of source.matchAll(/^ +'(\/[^']*)':/gm)) named.set(name, file)
    if (/rout(es|ers)\.ts$/.test(file))
      for (const [, name] of source.matchAll(/name: '(\/[^']*)'/g)) routed.add(name)
    const unchecked = /appNavigator\s*\.\w+\(\s*'\/[^']*'/.exec(source)
    if (unchecked && !/samples|src\/dev/.test(file)) {
      faults.push(`${file}: ${unchecked[0]} … nobody checks that name and its arguments; openPage does`)
    }
  }
}
for (const [name, file] of named) if (!routed.has(name)) faults.push(`${file}: no route leads to ${name}`)
const circle = findCircle()
if (circle) faults.push(`${circle.join(' imports ')}: none of them can run first`)
faults.push(...findTooNew())
for (const fault of faults) console.error(fault)
process.exit(faults.length > 0 ? 1 : 0)

/** The app's own files that a file imports, as paths from here. */
function importsOf(file) {
  const source = readFileSync(file, 'utf8').replace(/^\s*(\/\/|\*|\/\*).*$/gm, '')
  const found = source.matchAll(
    /(\b(?:import|export) type [^'"]*)?\b(from|import)\s*(\(?)\s*['"](\.[^'"]+)['"]/g,
  )
  return [...found].map(([, type, , bracket, path]) => ({
    path: relative('.', resolve(dirname(file), path)).replaceAll('\\', '/'),
    isLate: bracket === '(',
    isType: type !== undefined,
  }))
}

function withoutEnding(path) {
  return path.replace(/\.tsx?$/, '')
}

/** Files that need each other, from one back to itself. */
function findCircle() {
  const done = new Set()
  const follow = (file, way) => {
    if (way.includes(file)) return [...way.slice(way.indexOf(file)), file]
    if (done.has(file)) return undefined
    for (const needed of needs.get(file) ?? []) {
      const found = follow(needed, [...way, file])
      if (found) return found
    }
    done.add(file)
    return undefined
  }
  for (const file of needs.keys()) {
    const found = follow(file, [])
    if (found) return found
  }
  return undefined
}

function exportsOf(file) {
  const found = readFileSync(file, 'utf8').matchAll(
    /^export (?:async |abstract )*(?:function|class|const|let|interface|type) (\w+)/gm,
  )
  return [...found].map(([, name]) => name).filter((name) => !conventions.includes(name))
}

/** What a view takes from its styles that isn't there: to the compiler every name is a class. */
function missingClassesOf(file) {
  const source = readFileSync(file, 'utf8')
  return [...source.matchAll(/import (\w+) from '(\.[^']+\.module\.css)'/g)].flatMap(([, css, sheet]) => {
    const styles = readFileSync(resolve(dirname(file), sheet), 'utf8')
    const used = source.matchAll(new RegExp(`(?<![.\\w'"])${css}\\.(\\w+)`, 'g'))
    return [...used].flatMap(([, name]) => (new RegExp(`\\.${name}\\b`).test(styles) ? [] : [[name, sheet]]))
  })
}

function faultOf(file, { path, isLate }) {
  const [fromRoot, fromLayer, fromFeature] = placeOf(file)
  const [toRoot, toLayer, toFeature] = placeOf(path)
  if (isForTests(path) && !isForTests(file)) return 'that is for tests alone'
  if (file.startsWith('src/lib_base/util/') && toLayer === 'platform')
    return 'what is open to all stands alone'
  if (openToAll.some((open) => path.startsWith(`src/${open}`))) return undefined
  // A file taken as text, or one that is nobody's code.
  if (path.includes('?') || !['src', 'sandbox'].includes(toRoot)) return undefined
  if (fromRoot !== toRoot) return 'the app and its sandbox know each other only by what they send'
  if (fromRoot !== 'src') return undefined

  const [from, to] = [layers.indexOf(fromLayer), layers.indexOf(toLayer)]
  if (from < 0 || to < 0) return `src/${from < 0 ? fromLayer : toLayer} is no layer (${layers.join(', ')})`
  // A route loads its page when it is opened.
  if (fromLayer === 'routers' && toLayer === 'page' && isLate) return undefined
  if (to > from) return `${fromLayer} stands below ${toLayer}; imports point down`

  const screens = ['page', 'logic']
  if (!screens.includes(fromLayer) || !screens.includes(toLayer)) return undefined
  if (fromFeature === toFeature || toFeature === 'common') return undefined
  return 'one feature reaches another through a route, a service, a manager or page/common'
}

/** "src/page/chat/chat_page.tsx" is src, page, chat; "src/main.tsx" is src, main. */
function placeOf(path) {
  const [root, layer = '', feature] = path.split('/')
  return [root, layer.replace(/\.tsx?$/, ''), feature]
}
