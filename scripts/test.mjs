import { spawnSync } from 'node:child_process'
import { installPackages } from './install.mjs'

installPackages()
// npm test -- units src/lib_base runs one project's tests; without words everything runs.
const [project, ...files] = process.argv.slice(2)
const steps = project
  ? [['vitest', 'run', '--project', project, ...files]]
  : [
      ['tsc'],
      ['biome', 'check'],
      ['vitest', 'run', '--project', 'units'],
      ['vitest', 'run', '--project', 'journeys'],
    ]
for (const [tool, ...words] of steps) {
  const { status } = spawnSync('npx', [tool, ...words], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) process.exit(status ?? 1)
}
