import { installPackages } from './install.mjs'

installPackages()
const { buildApp, buildSandbox } = await import('./bundle.mjs')

// npm run build -- https://api.example.com
await buildApp(process.argv[2])
await buildSandbox()
