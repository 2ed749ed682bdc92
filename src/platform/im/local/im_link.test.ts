import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { noAnswer } from '../engine/im_transport'
import { FakeSocket } from './fake_socket'
import { type ImAsk, ImLink } from './im_link'

let sockets: FakeSocket[]
let stop = () => {}
const newest = () => sockets.at(-1) as FakeSocket

function link(greet: (ask: ImAsk) => Promise<boolean>): ImLink {
  const owner = { greet, onOpen() {}, onLost: () => 'retry' as const, onNews() {} }
  const line = new ImLink('ws://im', owner, () => {
    sockets.push(new FakeSocket())
    return newest() as unknown as WebSocket
  })
  stop = () => line.stop()
  return line
}

beforeEach(() => {
  sockets = []
  vi.useFakeTimers()
})
afterEach(() => {
  stop()
  vi.useRealTimers()
})

test('a line that only looks alive is replaced, and what got no answer is asked again in order', async () => {
  const line = link(async () => true)
  line.start()
  newest().open()
  await vi.advanceTimersByTimeAsync(0)
  const answers = [line.ask('first'), line.ask('second'), line.ask('late', {}, 10_000)]
  expect(newest().ops).toEqual(['first', 'second', 'late'])

  for (const beats of [['ping'], ['ping', 'ping']]) {
    newest().answer('ping')
    await vi.advanceTimersByTimeAsync(15_000)
    expect(newest().ops.slice(3)).toEqual(beats)
  }
  await vi.advanceTimersByTimeAsync(5001)
  expect(sockets).toHaveLength(2)
  newest().open()
  await vi.advanceTimersByTimeAsync(0)
  expect(newest().ops).toEqual(['first', 'second'])
  newest().answer('first')
  newest().answer('second')
  expect((await Promise.all(answers)).map(({ code }) => code)).toEqual([0, 0, noAnswer])
})

test('a greeting says nothing on a socket that isn’t its own', async () => {
  const codes: number[] = []
  const line = link(async (ask) => {
    codes.push((await ask('connect')).code)
    codes.push((await ask('sync')).code)
    return true
  })
  line.start()
  newest().open()
  newest().answer('connect')
  newest().onclose({ code: 1006 })
  await vi.advanceTimersByTimeAsync(0)
  newest().open()
  await vi.advanceTimersByTimeAsync(0)
  expect(newest().ops).toEqual(['connect'])
  expect(codes).toEqual([0, noAnswer])
  expect(line.isOpen).toBe(false)
})

test('a request on which the service fails is asked again at growing intervals, and one that is too large never', async () => {
  const line = link(async (ask) => (await ask('connect')).code === 0)
  line.start()
  const codes: Promise<number>[] = []
  const ask = (op: string, fields = {}) => codes.push(line.ask(op, fields).then(({ code }) => code))
  /** Welcomes the phone, and goes when it asks for something. */
  const serve = async (closeCode: number) => {
    newest().open()
    newest().answer('connect')
    await vi.advanceTimersByTimeAsync(0)
    if (newest().ops.length > 1) newest().onclose({ code: closeCode })
  }
  ask('poison')
  for (const end = Date.now() + 10_000; Date.now() < end; await vi.advanceTimersByTimeAsync(100)) {
    if (newest().readyState === 0) await serve(1006)
  }
  expect(sockets.length).toBeLessThan(8)

  ask('long', { text: '长'.repeat(500) })
  await vi.advanceTimersByTimeAsync(8000)
  await serve(1009)
  await vi.advanceTimersByTimeAsync(8000)
  newest().open()
  newest().answer('connect')
  await vi.advanceTimersByTimeAsync(0)
  newest().answer('poison')
  expect(await Promise.all(codes)).toEqual([0, noAnswer])
})
