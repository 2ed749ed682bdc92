import { defineConfig, type Plugin } from 'vite'
import { assets } from './scripts/assets_plugin.ts'
import { codeFetchedFirst } from './scripts/code_fetched_first.ts'
import { codeSplitting } from './scripts/code_splitting.ts'

/** The chat's official kit asks for it under Node alone. */
const noPath: Plugin = {
  name: 'no-path',
  apply: 'build',
  enforce: 'pre',
  resolveId: { filter: { id: /^path$/ }, handler: () => '\0path' },
  load: { filter: { id: /^\0path$/ }, handler: () => '' },
}

export default defineConfig({
  plugins: [assets, noPath, codeFetchedFirst],
  // Tests, too, build the app as users get it.
  oxc: { jsx: { development: false } },
  build: {
    target: 'es2022',
    // The official kit for sound and pictures is one big file, in kB.
    chunkSizeWarningLimit: 1_200,
    rolldownOptions: {
      checks: { bundlerTimings: false },
      // Built files may need each other, though sources don't: code would run before what it extends is there.
      output: { codeSplitting, strictExecutionOrder: true },
      experimental: { onDemandWrapping: true },
    },
  },
  worker: { rolldownOptions: { checks: { bundlerTimings: false } } },
  optimizeDeps: {
    // The search for packages reads neither tsconfig.json nor what stands above. One that it misses breaks the first page.
    rolldownOptions: { transform: { jsx: { importSource: 'preact', development: false } } },
    // It looks for its database engine beside its own file.
    exclude: ['@sqlite.org/sqlite-wasm'],
  },
})
