import { installPackages } from './install.mjs'

installPackages()
const { buildApp, buildSandbox } = await import('./bundle.mjs')
await Promise.all([buildApp(), buildSandbox()])
const { serve } = await import('../dist/sandbox/serve.mjs')
const port = Number(process.env.PORT ?? 8080)
const running = await serve({
  appFolder: 'dist/app',
  port,
  folder: '.sandbox',
  print: (line) => console.log(line),
})
console.log(`\n  第一个人  http://localhost:${port}\n  第二个人  http://b.localhost:${port}\n`)
for (const signal of ['SIGINT', 'SIGTERM']) {
  process.once(signal, () => {
    running.close()
    process.exit(0)
  })
}
