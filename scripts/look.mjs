/*
 * Turns each command-line argument into an awaited line of a generated vitest file, then runs that
 * file in the "looks" project. Without arguments it prints the usage and fails.
 */
import { spawnSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'

const usage = `Shows what two residents see after some steps, in pictures of their phones:

  node scripts/look.mjs "openLink(ann, '/chat/detail?targetUserId=' + bo.userId)"
  node scripts/look.mjs "ann.tap(at('bottom_tab_我的'))" "look(ann, 'mine', [360, 430])"

A step is code as in a journey, with \`town\`, \`ann\`, \`bo\`, \`at\`, \`openLink\`, \`openPage\` and \`look\` at hand.
Longer walks go into a file of their own, which begins as .test/steps.look.ts does:

  npx vitest run --project looks .test/mine.look.ts
`
const steps = process.argv.slice(2)
if (steps.length === 0) {
  console.log(usage)
  process.exit(1)
}
mkdirSync('.test', { recursive: true })
// The steps are pasted in as code, so a syntax error in one shows up only when vitest loads the
// file. The file is overwritten at every run, so longer walks need another name.
writeFileSync(
  '.test/steps.look.ts',
  `import { test } from 'vitest'
import { at } from '../tests/support/find'
import { openLink, openPage } from '../tests/support/inside'
import { look } from '../tests/support/look'
import { useTown } from '../tests/support/town'

const town = useTown()
test('look', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  ${steps.map((step) => `await ${step}`).join('\n  ')}
  await Promise.all([look(ann, 'ann'), look(bo, 'bo')])
})
`,
)
const words = ['vitest', 'run', '--project', 'looks', '--reporter=dot', '.test/steps.look.ts']
// The status is null when npx could not start or was ended by a signal; that counts as failure.
process.exit(spawnSync('npx', words, { stdio: 'inherit', shell: process.platform === 'win32' }).status ?? 1)
