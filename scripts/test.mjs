import { spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { findChromium } from './chromium.mjs'
import { installPackages } from './install.mjs'
import { installOtherBrowsers, oldChromium } from './other_browsers.mjs'

await installPackages()
process.env[process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR'] ??= '1'

/** What a step runs: a check passes or fails as one, a test project counts its tests. */
const steps = {
  types: ['tsc'],
  style: ['biome', 'check', '--error-on-warnings'],
  layers: ['node', 'scripts/check_layers.mjs'],
  units: ['vitest', 'run', '--project', 'units', '--project', 'walks'],
  journeys: ['vitest', 'run', '--project', 'journeys'],
  commands: ['vitest', 'run', '--project', 'commands'],
}
/** The steps of `browsers`: what people have besides today's Chromium. */
const otherBrowsers = {
  main_road: ['vitest', 'run', '--project', 'main_road'],
  chromium107: steps.journeys,
  chromium121: steps.journeys,
}
/** Runs only when asked for. */
const extraSteps = {
  measures: ['vitest', 'run', '--project', 'measures', '--project', 'walks', '--silent=false'],
  ...otherBrowsers,
}
const allSteps = { ...steps, ...extraSteps }
const withoutBrowser = ['types', 'style', 'layers', 'units']
/** A fault that a random walk has found is rarely met by the next one. */
const onceOnly = ['measures']
/** When more files fail than that, no missed moments are to blame, and trying all again would take hours. */
const mostAgain = 20

// npm test -- units src/lib_base runs a part of the steps; without words everything runs, side by side.
const [only, ...words] = process.argv.slice(2)
const children = new Set()
process.once('SIGTERM', () => process.exit(1))
process.once('exit', () => {
  for (const child of children) child.kill()
})
if (only && only !== 'browsers' && !(only in allSteps)) {
  console.error(`There is no step "${only}". The steps are: ${Object.keys(allSteps).join(', ')}, browsers`)
  process.exit(1)
}
const chosen = Object.keys(only === 'browsers' ? otherBrowsers : only ? { [only]: true } : steps)
// Before the steps start: two at once would both install it.
if (chosen.some((name) => !withoutBrowser.includes(name))) process.env.CHROMIUM = await findChromium()
if (chosen.some((name) => name in otherBrowsers)) installOtherBrowsers()

/** How many tests passed, failed and were skipped: by step and, where it has files, by these. */
const outcomes = new Map()
if (only === 'browsers') for (const step of chosen) await run(step, words)
else await Promise.all(chosen.map((step) => run(step, words)))

// A starved browser can miss a moment. So files that failed begin anew when nothing runs beside them: a fault fails twice.
const failedOnce = [...outcomes].filter(
  ([, { step, file, failed }]) => failed > 0 && file && !onceOnly.includes(step),
)
if (failedOnce.length <= mostAgain) {
  const firstOption = words.findIndex((word) => word.startsWith('-'))
  const options = firstOption < 0 ? [] : words.slice(firstOption)
  for (const step of chosen) {
    const files = failedOnce.filter(([, outcome]) => outcome.step === step).map(([, { file }]) => file)
    if (files.length === 0) continue
    console.log(`${label(step)}once more, one after another: ${files.join(', ')}`)
    await run(step, [...files, ...options, '--no-file-parallelism'])
  }
}

console.log()
for (const [name] of failedOnce)
  if (outcomes.get(name).failed === 0) console.log(`Passed only at the second try: ${name}`)
for (const [name, { failed }] of outcomes) if (failed > 0) console.log(`FAILED: ${name}`)
const sum = (key) => [...outcomes.values()].reduce((total, outcome) => total + outcome[key], 0)
const skipped = sum('skipped')
console.log(`${sum('passed')} passed, ${sum('failed')} failed${skipped ? `, ${skipped} skipped` : ''}`)
process.exit(sum('failed') > 0 ? 1 : 0)

/** Notes how it ends. The words are options for the step's tool, and the files that it is to look at. */
async function run(step, words) {
  const [tool, ...options] = allSteps[step]
  const isProject = tool === 'vitest'
  // The same step may run in another terminal.
  const report = `.test/${step}-${process.pid}.json`
  if (isProject) {
    mkdirSync('.test', { recursive: true })
    options.push('--reporter=default', '--reporter=./scripts/file_outcomes.mjs', `--outputFile=${report}`)
  }
  const start = Date.now()
  const [code, signal] = await new Promise((done) => {
    const child = spawn(tool, [...options, ...words], {
      stdio: ['ignore', 'pipe', 'pipe'],
      shell: process.platform === 'win32',
      env: {
        ...process.env,
        ...(step === 'measures' && { MINUTES: process.env.MINUTES ?? '1' }),
        ...(step.startsWith('chromium') && { CHROMIUM: oldChromium(step.slice('chromium'.length)) }),
        PATH: `node_modules/.bin${process.platform === 'win32' ? ';' : ':'}${process.env.PATH}`,
      },
    })
    for (const stream of [child.stdout, child.stderr]) show(step, stream)
    children.add(child)
    child.once('close', (...end) => {
      children.delete(child)
      done(end)
    })
  })
  const seconds = ((Date.now() - start) / 1000).toFixed(1)
  console.log(
    `${label(step)}${code === 0 ? 'done' : `FAILED${signal ? ` by ${signal}` : ''}`} in ${seconds} s`,
  )

  const files = isProject ? takeReport(report) : []
  for (const [file, counts] of files)
    outcomes.set(step in otherBrowsers ? `${step} ${file}` : file, { step, file, ...counts })
  const isWell = code === 0 && (!isProject || files.length > 0)
  // A check counts as one test. So does a step that failed though none of its files did.
  if (!isProject || (!isWell && files.every(([, { failed }]) => failed === 0)))
    outcomes.set(step, { step, passed: isWell ? 1 : 0, failed: isWell ? 0 : 1, skipped: 0 })
}

/** Empty when the step ended before its tests did. */
function takeReport(report) {
  if (!existsSync(report)) return []
  const files = JSON.parse(readFileSync(report, 'utf8'))
  rmSync(report)
  return files
}

function label(name) {
  return `${name.padEnd(8)} | `
}

/** Passes a step's lines on as they come, each with the step's name. */
function show(name, stream) {
  let rest = ''
  stream.setEncoding('utf8').on('data', (text) => {
    const lines = (rest + text).split('\n')
    rest = lines.pop()
    for (const line of lines) if (line.trim()) console.log(label(name) + line)
  })
  stream.once('end', () => rest.trim() && console.log(label(name) + rest))
}
