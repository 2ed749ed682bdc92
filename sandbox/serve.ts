import { createServer, type RequestListener, type Server } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { Gate } from './core/gate'
import type { Sandbox, SandboxOptions } from './core/sandbox'
import { createSandbox } from './main'

export { builtApp, sourceApp } from './core/files'

export interface ServeOptions extends Omit<SandboxOptions, 'appPort' | 'webPort'> {
  /** Answers what isn't the back end's. */
  readonly app: RequestListener
  /** The app's port, with the web pages' right above it. Any two free ones when left out. */
  readonly port?: number
  /** Those of other pages on this machine that may call the back end. */
  readonly otherPorts?: readonly number[]
}

/** Never closes an idle connection: a phone may be sending its next request over it at that moment. */
const patient = { keepAliveTimeout: 0 }

/** Serves the app and its back end on one address, and web pages on a second port. */
export async function serve({ app, port = 0, otherPorts = [], ...options }: ServeOptions) {
  const web = createServer(patient)
  const server = createServer(patient)
  let sandbox: Sandbox
  try {
    await listen(web, port && port + 1)
    await listen(server, port)
    sandbox = createSandbox({ ...options, appPort: portOf(server), webPort: portOf(web) })
  } catch (error) {
    web.close()
    server.close()
    throw error
  }
  const gate = new Gate([portOf(server), portOf(web)], otherPorts, sandbox.print)
  web.on(
    'request',
    gate.listener((request, response) => sandbox.handleWebPage(request, response)),
  )
  server.on(
    'request',
    gate.listener(async (request, response) => {
      if (!(await sandbox.handle(request, response))) await app(request, response)
    }),
  )
  server.on('upgrade', (request, socket, head) => {
    if (!gate.admits(request) || !sandbox.handleUpgrade(request, socket, head)) socket.destroy()
  })
  return {
    sandbox,
    port: portOf(server),
    close() {
      for (const each of [server, web]) {
        each.close()
        each.closeAllConnections()
      }
      sandbox.close()
    },
  }
}

/** Only this machine gets in: the sandbox hands its SMS codes to whoever sits at it. */
async function listen(server: Server, port: number): Promise<void> {
  // A browser looks for "localhost" at ::1 too, where another program may hold the same port.
  if (port && (await answers(port, '::1'))) {
    throw Object.assign(new Error(`port ${port} is taken`), { code: 'EADDRINUSE' })
  }
  await new Promise<void>((done, fail) => server.once('error', fail).listen(port, '127.0.0.1', done))
}

const answers = (port: number, host: string) =>
  new Promise<boolean>((done) => {
    const socket = connect(port, host)
    socket.once('error', () => done(false))
    socket.once('connect', () => done(!!socket.destroy()))
  })

const portOf = (server: Server) => (server.address() as AddressInfo).port
