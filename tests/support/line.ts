import { connect, createServer, type Server, type Socket } from 'node:net'
import { afterAll } from 'vitest'
import type { Town } from './town'

/** A phone's own line to the town, which a test can cut. */
export class Line {
  /** Requests with this in them break off. */
  loses: RegExp | undefined
  #state: 'open' | 'cut' | 'deaf' = 'open'
  readonly #sockets = new Set<Socket>()
  readonly #server: Server

  constructor(town: Town) {
    this.#server = createServer((phone) => {
      if (this.#state === 'cut') {
        phone.destroy()
        return
      }
      const service = connect(town.port, 'localhost')
      for (const [from, to] of [
        [phone, service],
        [service, phone],
      ] as const) {
        this.#sockets.add(from)
        from.on('data', (data) => {
          if (from === phone && this.loses?.test(String(data))) phone.destroy()
          else if (this.#state !== 'deaf' || from === phone) to.write(data)
        })
        from.on('close', () => to.destroy())
        from.on('error', () => {})
      }
    })
  }

  async open(): Promise<this> {
    await new Promise<void>((done) => this.#server.listen(0, 'localhost', done))
    return this
  }

  get port(): number {
    return (this.#server.address() as { port: number }).port
  }

  /** Deaf: what the phone sends arrives, and no answer comes back. */
  set(state: 'open' | 'cut' | 'deaf'): void {
    this.#state = state
    if (state !== 'cut') return
    for (const socket of this.#sockets) socket.destroy()
    this.#sockets.clear()
  }

  close(): void {
    this.set('cut')
    this.#server.close()
  }
}

/** Call at the top of a file. Its lines stay open until the phones are gone. */
export function useLines(town: Town): () => Promise<Line> {
  const lines: Line[] = []
  afterAll(() => {
    for (const line of lines) line.close()
  })
  return () => {
    const line = new Line(town)
    lines.push(line)
    return line.open()
  }
}
