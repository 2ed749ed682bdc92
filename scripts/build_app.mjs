import { build } from 'vite'

/**
 * Builds the app into a folder, for one API origin; without one it speaks to the address that serves it. What lies
 * outside the app is the sandbox's, or 'real'. Who runs it, tests it or ships it has a folder of its own, so that none
 * takes files away from another.
 */
export const buildApp = (outDir, { apiOrigin = '', services = 'sandbox' } = {}) =>
  build({
    logLevel: 'warn',
    // Whoever gets a copy of the app gets the licences of what it holds; those of the pictures lie beside them.
    build: { outDir, emptyOutDir: true, license: services === 'real' && { fileName: 'licences.md' } },
    define: {
      'import.meta.env.VITE_API_ORIGIN': JSON.stringify(apiOrigin),
      'import.meta.env.VITE_SERVICES': JSON.stringify(services),
    },
  })
