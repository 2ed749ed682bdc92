import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import type { Session } from '../../../sandbox/core/api'
import { withOrigin } from '../../../sandbox/core/own_files'
import type { SocketListener } from '../../../sandbox/core/sandbox'
import type { World } from '../../../sandbox/core/world'
import type { RongcloudRequest } from './rongcloud_chats'

type Answer = object & { readonly code?: number }

/** What the service has of a kit that is connected. */
export class RongcloudPhone implements SocketListener {
  /** Whose it is, once it has said so. */
  session: Session | undefined
  deviceId = ''
  /** Stays when a window connects anew. */
  windowId = ''
  /** Another window of the same browser hears everything in its place. */
  isQuiet = false
  readonly #origin: string
  #isOver = false

  constructor(
    private readonly world: World,
    private readonly answer: (phone: RongcloudPhone, request: RongcloudRequest) => Answer | Promise<Answer>,
    private readonly onClose: (phone: RongcloudPhone) => void,
    private readonly socket: WebSocket,
    request: IncomingMessage,
  ) {
    this.#origin = `http://${request.headers.host}`
  }

  receive(request: RongcloudRequest): void {
    if (this.#isOver) return
    const reply = (answer: Answer) => this.#send({ code: 0, ...answer, id: request.id })
    const answer = this.answer(this, request)
    if (answer instanceof Promise) void answer.then(reply)
    else reply(answer)
  }

  ring(frame: object): void {
    if (!this.isQuiet) this.#send(frame)
  }

  /** What it has sent and is still on its way counts no more. */
  end(closeCode?: number): void {
    this.#isOver = true
    this.world.afterCommit(() => this.socket.close(closeCode))
  }

  closed(): void {
    this.onClose(this)
  }

  #send(frame: object): void {
    this.world.afterCommit(() => this.socket.send(withOrigin(JSON.stringify(frame), this.#origin)))
  }
}
