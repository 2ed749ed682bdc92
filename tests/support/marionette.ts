import { connect, type Socket } from 'node:net'

type Answer = readonly [
  isAnswer: 1,
  id: number,
  error: { error: string; message: string } | null,
  result: unknown,
]

/**
 * Firefox takes the commands of WebDriver on a socket of its own: `[0, id, command, values]`, after its length in bytes
 * and a colon, is answered by `[1, id, error, result]`.
 */
export class Marionette {
  readonly #socket: Socket
  readonly #waiting = new Map<number, (answer: Answer) => void>()
  #received: Buffer = Buffer.alloc(0)
  #lastId = 0

  constructor(port: number) {
    this.#socket = connect(port, '127.0.0.1').on('data', (bytes) => this.#receive(bytes))
    // A browser that ends cuts the connection.
    this.#socket.on('error', () => {})
  }

  send(command: string, values: unknown): Promise<unknown> {
    const id = ++this.#lastId
    const message = JSON.stringify([0, id, command, values])
    this.#socket.write(`${Buffer.byteLength(message)}:${message}`)
    return new Promise((done, fail) => {
      this.#waiting.set(id, ([, , error, result]) =>
        error ? fail(new Error(`${error.error}: ${error.message}`)) : done(result),
      )
    })
  }

  #receive(bytes: Buffer): void {
    this.#received = Buffer.concat([this.#received, bytes])
    for (;;) {
      const start = this.#received.indexOf(':') + 1
      const end = start + Number(this.#received.subarray(0, start - 1))
      if (start === 0 || this.#received.length < end) return
      const message = JSON.parse(this.#received.subarray(start, end).toString())
      this.#received = this.#received.subarray(end)
      // The first one is a greeting.
      if (Array.isArray(message)) this.#waiting.get(message[1])?.(message as unknown as Answer)
    }
  }
}
