import { installPackages } from './install.mjs'

// npm run build -- https://api.example.com
const origin = process.argv[2] ?? ''
if (origin !== '' && (!URL.canParse(origin) || new URL(origin).origin !== origin)) {
  console.error(`不是一个源地址：${origin}。例如：npm run build -- https://api.example.com`)
  process.exit(1)
}
await installPackages()
const { buildApp } = await import('./build_app.mjs')
await buildApp('dist/app', { apiOrigin: origin, services: 'real' })
console.log(`已生成 dist/app，接口地址：${origin || '与页面同源'}`)
