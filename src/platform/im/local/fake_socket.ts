import type { ImFrame } from './im_link'

/** For tests: a socket whose other end is the test. */
export class FakeSocket {
  readyState = 0
  readonly sent: ImFrame[] = []
  onopen = () => {}
  onmessage = (_event: { data: string }) => {}
  onclose = (_event: { code: number }) => {}

  open(): void {
    this.readyState = 1
    this.onopen()
  }
  send(text: string): void {
    this.sent.push(JSON.parse(text))
  }
  answer(op: string, fields?: object): void {
    for (const { id } of this.sent.filter((frame) => frame.op === op)) {
      this.onmessage({ data: JSON.stringify({ id, code: 0, ...fields }) })
    }
  }
  close(): void {
    this.readyState = 3
  }
  get ops() {
    return this.sent.map(({ op }) => op)
  }
}
