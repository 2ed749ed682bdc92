import { build } from 'vite'

/**
 * Builds the app into a folder, for one API origin; without one it speaks to the address that serves it. What lies
 * outside the app is the sandbox's, or 'real'. Who runs it, tests it or ships it has a folder of its own, so that none
 * takes files away from another.
 */
export const buildApp = (outDir, { apiOrigin = '', services = 'sandbox' } = {}) =>
  build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true },
    define: {
      'import.meta.env.VITE_API_ORIGIN': JSON.stringify(apiOrigin),
      'import.meta.env.VITE_SERVICES': JSON.stringify(services),
    },
  })
