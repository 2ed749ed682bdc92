import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { findChromium } from './chromium.mjs'
import { installPackages } from './install.mjs'

await installPackages()
process.env[process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR'] ??= '1'

/** What a step runs: a check passes or fails as one, a test project counts its tests. */
const steps = {
  types: ['tsc'],
  style: ['biome', 'check', '--error-on-warnings'],
  layers: ['node', 'scripts/check_layers.mjs'],
  units: ['vitest', 'run', '--project', 'units'],
  journeys: ['vitest', 'run', '--project', 'journeys'],
  commands: ['vitest', 'run', '--project', 'commands'],
}
/** Runs only when asked for. */
const extraSteps = { measures: ['vitest', 'run', '--project', 'measures', '--silent=false'] }
const allSteps = { ...steps, ...extraSteps }
const inBrowser = ['journeys', 'commands', 'measures']

// npm test -- units src/lib_base runs a part of the steps; without words everything runs, side by side.
const [only, ...words] = process.argv.slice(2)
const children = new Set()
process.once('SIGTERM', () => process.exit(1))
process.once('exit', () => {
  for (const child of children) child.kill()
})
if (only && !(only in allSteps)) {
  console.error(`There is no step "${only}". The steps are: ${Object.keys(allSteps).join(', ')}`)
  process.exit(1)
}
const chosen = only ? [only] : Object.keys(steps)
// Before they start: two steps at once would both install it.
if (chosen.some((name) => inBrowser.includes(name))) process.env.CHROMIUM = await findChromium()
const results = await Promise.all(chosen.map(run))
const sum = (key) => results.reduce((total, result) => total + result[key], 0)
const skipped = sum('skipped')
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed${skipped ? `, ${skipped} skipped` : ''}`)
process.exit(sum('failed') > 0 ? 1 : 0)

async function run(name) {
  const [tool, ...options] = allSteps[name]
  const isProject = tool === 'vitest'
  // The same step may run in another terminal.
  const report = `.test/${name}-${process.pid}.json`
  if (isProject) {
    mkdirSync('.test', { recursive: true })
    options.push('--reporter=default', '--reporter=json', `--outputFile.json=${report}`)
  }
  const start = Date.now()
  const code = await new Promise((done) => {
    const child = spawn(tool, [...options, ...words], {
      stdio: ['ignore', 'pipe', 'pipe'],
      shell: process.platform === 'win32',
      env: {
        ...process.env,
        PATH: `node_modules/.bin${process.platform === 'win32' ? ';' : ':'}${process.env.PATH}`,
      },
    })
    for (const stream of [child.stdout, child.stderr]) show(name, stream)
    children.add(child)
    child.once('close', (status) => {
      children.delete(child)
      done(status)
    })
  })
  console.log(
    `${label(name)}${code === 0 ? 'done' : 'FAILED'} in ${((Date.now() - start) / 1000).toFixed(1)} s`,
  )
  if (!isProject) return { passed: code === 0 ? 1 : 0, failed: code === 0 ? 0 : 1, skipped: 0 }
  return count(report, code)
}

function count(report, code) {
  try {
    const {
      numPassedTests: passed,
      numFailedTests,
      numPendingTests: skipped,
    } = JSON.parse(readFileSync(report, 'utf8'))
    // A file that can't even load fails with no test of its own.
    return { passed, failed: numFailedTests || (code === 0 ? 0 : 1), skipped }
  } catch {
    return { passed: 0, failed: 1, skipped: 0 }
  } finally {
    rmSync(report, { force: true })
  }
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
