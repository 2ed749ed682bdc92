import { chromium } from 'playwright-core'
import type { TestProject } from 'vitest/node'
import { buildApp } from '../../scripts/build_app.mjs'
import { findChromium } from '../../scripts/chromium.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the run's one browser listens. */
    browser: string
  }
}

/** Where the app is built for the journeys. */
export const testedApp = 'dist/tested'

/** The journeys run against the app that users get, and share one browser. */
export default async function setup(project: TestProject) {
  const [server] = await Promise.all([
    findChromium().then((executablePath) =>
      chromium.launchServer({
        executablePath,
        args: [
          '--use-fake-device-for-media-stream',
          '--use-fake-ui-for-media-stream',
          '--disable-background-networking',
        ],
      }),
    ),
    buildApp(testedApp),
  ])
  project.provide('browser', server.wsEndpoint())
  return () => server.close()
}
