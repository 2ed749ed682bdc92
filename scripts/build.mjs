/*
 * Builds the app with real services for the API origin given on the command line, into a fresh
 * folder that replaces dist/app only once the build has succeeded.
 */
import { folderBeside, moveFolder } from './folder_beside.mjs'
import { installPackages } from './install.mjs'
import { explain } from './run.mjs'

// npm run build -- https://api.example.com
const origin = process.argv[2] ?? ''
if (origin !== '' && (!URL.canParse(origin) || new URL(origin).origin !== origin)) {
  console.error(`不是一个源地址：${origin}。例如：npm run build -- https://api.example.com`)
  process.exit(1)
}
await installPackages()
/**
 * Imported only after installPackages, because build_app.mjs loads vite at once.
 */
const { buildApp } = await import('./build_app.mjs')
const folder = 'dist/app'
process.once('SIGINT', () => process.exit(130))
try {
  const fresh = folderBeside(folder)
  await buildApp(fresh, { apiOrigin: origin, services: 'real' })
  moveFolder(fresh, folder)
} catch (error) {
  explain(error)
}
console.log(`已生成 ${folder}，接口地址：${origin || '与页面同源'}`)
