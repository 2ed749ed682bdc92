/*
 * Checks which messages the gate lets through, with a fake clock and a bar that only records the
 * options it gets. The tests play the view's part by calling onStatus on those options, and
 * texts() empties the record, so a check sees just what came since the last one.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '../../testing/fake_clock'
import { ToastGate } from './app_toast'
import type { BarOptions } from './message_bar'

function open() {
  const clock = new FakeClock()
  const shown: BarOptions[] = []
  const bar = { isShowing: false, show: (options: BarOptions) => void shown.push(options) }
  const { show } = new ToastGate(bar, clock)
  const texts = () => shown.splice(0).map((each) => each.message)
  return { clock, shown, bar, show, texts }
}

test('a message that comes while one shows is lost', async () => {
  const { clock, shown, show, texts } = open()
  show('甲')
  show('乙')
  const [first] = shown
  first?.onStatus?.('opening')
  await clock.pass(220)
  first?.onStatus?.('open')
  await clock.pass(1500)
  first?.onStatus?.('closing')
  show('乙')
  first?.onStatus?.('closed')
  expect(texts()).toEqual(['甲'])
  // The first 甲 was on for 1720 ms and sent 'closing', so it ran out by itself and the same text
  // may come again at once.
  show('甲')
  expect(texts()).toEqual(['甲'])

  const busy = open()
  busy.bar.isShowing = true
  busy.show('甲')
  expect(busy.texts()).toEqual([])
})

test('who swiped a message away does not get it back at once', async () => {
  const { clock, shown, show, texts } = open()
  show('甲')
  shown[0]?.onStatus?.('open')
  await clock.pass(400)
  shown[0]?.onStatus?.('closed')
  await clock.pass(300)
  // 300 ms after the swipe is too soon; at 900 ms, past the limit of 800, it shows.
  show('甲')
  expect(texts()).toEqual(['甲'])
  await clock.pass(600)
  show('甲')
  expect(texts()).toEqual(['甲'])
})

test('a bar that fails leaves the way free', () => {
  const { bar, show, texts } = open()
  const works = bar.show
  bar.show = () => {
    throw new Error('no bar')
  }
  expect(() => show('甲')).toThrow('no bar')
  bar.show = works
  show('乙')
  expect(texts()).toEqual(['乙'])
})
