import { rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'vite'
import { folderBeside } from './folder_beside.mjs'

/** What `sandbox/serve.ts` exports. Its hundreds of files become one first: each by itself takes five times as long. */
export async function loadSandbox() {
  const outDir = folderBeside('dist/sandbox')
  // What it prints about a fault names the sources.
  process.setSourceMapsEnabled(true)
  await build({
    configFile: false,
    logLevel: 'warn',
    build: { ssr: 'sandbox/serve.ts', outDir, sourcemap: 'inline' },
  })
  try {
    return await import(pathToFileURL(resolve(outDir, 'serve.js')).href)
  } finally {
    rmSync(outDir, { recursive: true, force: true })
  }
}
