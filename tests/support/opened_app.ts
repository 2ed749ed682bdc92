import { rmSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { build } from 'vite'
import { afterAll, beforeAll } from 'vitest'

/**
 * The app as users get it, built together with a module of the tests that shares the app's own. Call at the top of a
 * file, before `useTown`.
 */
export function useOpenedApp<Module>(entry: string) {
  const folder = `dist/opened_${process.pid}`
  beforeAll(async () => {
    const entryFileNames = ({ name }: { name: string }) =>
      name === 'opened' ? 'opened.js' : 'assets/[name]-[hash].js'
    await build({
      logLevel: 'warn',
      build: {
        outDir: folder,
        minify: false,
        rolldownOptions: {
          input: { index: 'index.html', opened: entry },
          preserveEntrySignatures: 'strict',
          output: { entryFileNames },
        },
      },
    })
  })
  afterAll(() => rmSync(folder, { recursive: true, force: true }))
  return {
    folder,
    /** Runs a function in a phone's page with what the module exports. */
    on: <Result, Argument = undefined>(
      phone: Page,
      work: (module: Module, argument: Argument) => Result | Promise<Result>,
      argument?: Argument,
    ): Promise<Result> =>
      // As text, since the test's own bundler would rewrite an import.
      phone.evaluate(`import('/opened.js').then((module) => (${work})(module, ${JSON.stringify(argument)}))`),
  }
}
