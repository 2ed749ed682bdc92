import { readdirSync } from 'node:fs'
import { build, createServer } from 'vite'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../../scripts/chromium.mjs'
import { keepBuild } from '../../scripts/kept_build.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of the built app. */
    app: string
    /** The address of an empty page that can import the app's sources. */
    workbench: string
  }
}

/** What the build takes besides the app's sources. */
const ownSources = ['tests/inside', 'tests/support']

/** The journeys share one build of the app. */
export default async function setup(project: TestProject) {
  process.env.CHROMIUM = await findChromium()
  const [workbench, app] = await Promise.all([
    startWorkbench(),
    keepBuild(`dist/${project.name}`, buildWithInside, ownSources),
  ])
  project.provide('app', app)
  project.provide('workbench', `${workbench.resolvedUrls?.local[0]}workbench`)
  return () => workbench.close()
}

/** The app as users get it, built together with the modules of `tests/inside`, which share its own. */
const buildWithInside = (outDir: string) => {
  const modules = readdirSync('tests/inside').map((file) => [
    file.replace(/\.tsx?$/, ''),
    `tests/inside/${file}`,
  ])
  const inside = Object.fromEntries(modules)
  const entryFileNames = ({ name }: { name: string }) =>
    name in inside ? 'inside/[name].js' : 'assets/[name]-[hash].js'
  return build({
    logLevel: 'warn',
    build: {
      outDir,
      emptyOutDir: true,
      rolldownOptions: {
        input: { index: 'index.html', ...inside },
        preserveEntrySignatures: 'strict',
        output: { entryFileNames },
      },
    },
  })
}

const startWorkbench = async () => {
  const server = await createServer({
    logLevel: 'warn',
    appType: 'custom',
    cacheDir: 'node_modules/.vite/workbench',
    server: { port: 0, host: 'localhost', hmr: false, ws: false, watch: null },
    // Every package is found at the start: one that is found later makes pages load anew.
    optimizeDeps: { entries: ['src/**/*.{ts,tsx}', '!**/*.test.*', '!**/testing/**'] },
    plugins: [
      {
        name: 'workbench-page',
        configureServer: ({ middlewares }) => {
          middlewares.use('/workbench', (_, response) => {
            response
              .setHeader('Content-Type', 'text/html')
              .end(
                '<!doctype html><title>workbench</title><script src="/src/assets/startup/older_browser.js"></script>',
              )
          })
        },
      },
    ],
  })
  return server.listen()
}
