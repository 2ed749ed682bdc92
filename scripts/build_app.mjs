import { build } from 'vite'

/** The app for one API origin; without one it speaks to the address that serves it. */
export const buildApp = (apiOrigin = '') =>
  build({ logLevel: 'warn', define: { 'import.meta.env.VITE_API_ORIGIN': JSON.stringify(apiOrigin) } })
