import { createServer } from 'vite'

// A sandbox in a process of its own, for tests that kill it. Says its port once it listens.
const vite = await createServer({
  logLevel: 'error',
  appType: 'custom',
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
})
const { serve } = await vite.ssrLoadModule('/sandbox/serve.ts')
const { port } = await serve({ app: (_, response) => response.end(), folder: process.argv[2] })
console.log(port)
