import type { BrowserContext, Page } from 'playwright-core'
import { beforeAll, inject } from 'vitest'
import { useBrowser } from './browser'

/** A window of a real browser that can load any of the app's modules, for what only a browser can show. */
export interface Window {
  readonly page: Page
  /** Runs a function in the page with a module such as "/src/platform/files/browser_file_store.ts". */
  use<Module, Result, Argument = undefined>(
    path: string,
    work: (module: Module, argument: Argument) => Result | Promise<Result>,
    argument?: Argument,
  ): Promise<Result>
  reload(): Promise<unknown>
}

/** Call at the top of a file. Its windows are all of one person, and share what the browser stores. */
export function useWorkbench() {
  const newContext = useBrowser()
  let context: BrowserContext
  beforeAll(async () => {
    context = await newContext({ permissions: ['screen-wake-lock'] })
  })
  return {
    async open(): Promise<Window> {
      const page = await context.newPage()
      await page.goto(inject('workbench'))
      return {
        page,
        reload: () => page.reload(),
        // As text, since the test's own bundler would rewrite an import.
        use: (path, work, argument) =>
          page.evaluate(
            `import(${JSON.stringify(path)}).then((module) => (${work})(module, ${JSON.stringify(argument)}))`,
          ),
      }
    },
  }
}
