import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { freePort } from './free_port.mjs'
import { installPackages } from './install.mjs'
import { keepBuild } from './kept_build.mjs'

const folder = '.sandbox'
/** Whether the residents whom nobody plays do things by themselves. */
const isLively = process.env.TOWN !== 'quiet'
/** Where a second start finds the first one. */
const portFile = `${folder}/port`

/**
 * Runs the app with its sandbox: as users get it or, when `hot`, from the sources, where changes show at once,
 * those of the sandbox too.
 */
export async function run({ port, hot }) {
  // The web pages have the port after it.
  if (!Number.isInteger(port) || port < 1 || port > 65_534) {
    console.error(`PORT 应为 1 到 65534 的整数，现在是 ${process.env.PORT}。`)
    process.exit(1)
  }
  await installPackages().catch(explain)
  await start(port, hot).catch(explain)
}

async function start(wanted, hot) {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(0))
  const vite = hot ? await serveSources() : undefined
  const built = vite ? undefined : await (await import('./sandbox_code.mjs')).loadSandbox()
  const code = () => built ?? vite.ssrLoadModule('/sandbox/serve.ts')
  let showApp
  const app = new Promise((done) => {
    showApp = done
  })
  const open = async (port) => {
    const { serve } = await code()
    const answer = async (request, response) => (await app)(request, response)
    return serve({ app: answer, port, folder, isLively, print: (line) => console.log(line) })
  }

  let running = await openNear(open, wanted)
  process.once('exit', () => {
    rmSync(portFile, { force: true })
    running.close()
  })
  const { port } = running
  writeFileSync(portFile, String(port))
  const { sourceApp, builtApp } = await code()
  showApp(vite ? sourceApp(vite.middlewares) : builtApp(await build()))
  if (port !== wanted) console.log(`\n  端口 ${wanted} 已被占用，改用 ${port}。`)
  printAddresses(port)

  if (!vite) return
  let restart
  vite.watcher.on('all', (_, file) => {
    if (!file.replaceAll('\\', '/').includes('/sandbox/') || file.endsWith('.test.ts')) return
    clearTimeout(restart)
    restart = setTimeout(async () => {
      running.close()
      try {
        running = await open(port)
        console.log('  沙盒已重新载入。')
      } catch (error) {
        // The next change may mend it.
        console.error(error.stack)
      }
    }, 100)
  })
}

async function serveSources() {
  const { createServer } = await import('vite')
  return createServer({
    appType: 'mpa',
    server: {
      middlewareMode: true,
      fs: { deny: [`**/${folder}/**`, '.env', '.env.*', '*.{crt,pem}', '**/.git/**'] },
      ws: { host: '127.0.0.1', port: await freePort() },
    },
  })
}

/** Builds the app unless it is there as its sources are now. */
const build = () =>
  keepBuild('dist/running', async (folder) => {
    console.log('正在构建……')
    const { buildApp } = await import('./build_app.mjs')
    await buildApp(folder)
  })

/** Says in a sentence why it can't be done, as far as that is known. */
export function explain(error) {
  if (error.isInUse) {
    console.log('\n  已经在运行。如果打不开，它可能在另一个终端里被 Ctrl-Z 暂停了。')
    // The one that runs may only just have started, and not have noted its port yet.
    if (existsSync(portFile)) printAddresses(readFileSync(portFile, 'utf8'), false)
    process.exit(0)
  }
  const isForbidden = ['EACCES', 'EPERM', 'EROFS'].includes(error.code) && error.path
  if (!isForbidden && error.name !== 'WorldFault') throw error
  console.error(`\n  ${isForbidden ? `无法写入 ${error.path}，请检查它的权限。` : error.message}\n`)
  process.exit(1)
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

/** Of the one that runs here, or in another terminal: that may be a quiet one. */
function printAddresses(port, isHere = true) {
  const evening = isHere && isLively ? '，找一位在线的陪玩师下单：五分钟内有人接单、陪玩、互相评价' : ''
  console.log(`
  第一个人  http://localhost:${port}     用任意手机号登录${evening}
  第二个人  http://127.0.0.1:${port}     另一部手机，可以同时登录别人：比如 ID 10012，手机号是 13800000012

  短信验证码会显示在${isHere ? '这个' : '它的'}终端里。
  停止：${isHere ? '' : '在那里按 '}Ctrl-C。数据保存在 ${folder} 文件夹，删除它就重新开始。
`)
}
