import { build } from 'vite'

/**
 * Builds the app into a folder, for one API origin; without one it speaks to the address that serves it. Who runs
 * it, tests it or ships it has a folder of its own, so that none takes files away from another.
 */
export const buildApp = (outDir, apiOrigin = '') =>
  build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true },
    define: { 'import.meta.env.VITE_API_ORIGIN': JSON.stringify(apiOrigin) },
  })
