import { defineConfig, type Plugin, type ViteDevServer } from 'vite'

/** In development the back end runs inside the dev server, and reloads with it. */
const sandbox: Plugin = {
  name: 'sandbox',
  async configureServer(server: ViteDevServer) {
    const { createSandbox } = (await server.ssrLoadModule(
      '/sandbox/main.ts',
    )) as typeof import('./sandbox/main')
    const webPort = (server.config.server.port ?? 5173) + 1
    const running = createSandbox({ folder: '.sandbox', webPort, print: (line) => console.log(line) })
    server.middlewares.use(async (request, response, next) => {
      if (!(await running.handle(request, response))) next()
    })
    server.httpServer?.on('upgrade', (request, socket, head) => running.handleUpgrade(request, socket, head))
  },
}

export default defineConfig({
  plugins: [sandbox],
  server: { port: 5173, host: true, allowedHosts: ['.localhost'] },
  build: { target: 'es2022', outDir: 'dist/app', emptyOutDir: true },
})
