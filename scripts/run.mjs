import { createServer as createNetServer } from 'node:net'
import { installPackages } from './install.mjs'
import { ownWorld } from './world_owner.mjs'

const folder = '.sandbox'

/**
 * Runs the app with its sandbox: as users get it or, when `hot`, from the sources, where changes show at once,
 * those of the sandbox too.
 */
export async function run({ port: wanted, hot }) {
  installPackages()
  let sayPort
  const known = new Promise((done) => {
    sayPort = done
  })
  const other = await ownWorld(folder, known)
  if (other) {
    console.log('\n  已经在运行：')
    printAddresses(other)
    return
  }

  const { createServer } = await import('vite')
  if (!hot) {
    console.log('正在构建……')
    const { buildApp } = await import('./build_app.mjs')
    await buildApp('dist/running')
  }
  const vite = await createServer({
    logLevel: hot ? 'info' : 'warn',
    appType: hot ? 'spa' : 'custom',
    server: {
      middlewareMode: true,
      ...(hot ? { hmr: { port: await freePort() } } : { hmr: false, ws: false, watch: null }),
    },
  })
  const open = async (port) => {
    const { serve, builtApp } = await vite.ssrLoadModule('/sandbox/serve.ts')
    const app = hot ? vite.middlewares : builtApp('dist/running')
    return serve({ app, port, folder, print: (line) => console.log(line) })
  }

  let running = await openNear(open, wanted)
  const { port } = running
  sayPort(port)
  if (port !== wanted) console.log(`\n  端口 ${wanted} 已被占用，改用 ${port}。`)
  printAddresses(port)

  process.once('exit', () => running.close())
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(0))

  if (!hot) return
  let restart
  vite.watcher.on('all', (_, file) => {
    if (!file.replaceAll('\\', '/').includes('/sandbox/') || file.endsWith('.test.ts')) return
    clearTimeout(restart)
    restart = setTimeout(async () => {
      running.close()
      running = await open(port)
      console.log('  沙盒已重新载入。')
    }, 100)
  })
}

/** On the wanted port or, where that is taken, on one soon after it. */
async function openNear(open, wanted) {
  for (let port = wanted; ; port += 2) {
    try {
      return await open(port)
    } catch (error) {
      if (error.code !== 'EADDRINUSE' || port > wanted + 100) throw error
    }
  }
}

const freePort = () =>
  new Promise((done) => {
    const server = createNetServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address()
      server.close(() => done(port))
    })
  })

function printAddresses(port) {
  console.log(`
  第一个人  http://localhost:${port}
  第二个人  http://b.localhost:${port}   （另一部手机，登录互不影响）

  登录：输入任意手机号，短信验证码会显示在这个终端里。
  停止：Ctrl-C。数据保存在 ${folder} 文件夹，删除它就重新开始。
`)
}
