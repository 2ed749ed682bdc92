/*
 * Lets Ann call Bo and checks, on both phones, that sound and pictures arrive and that nothing of
 * a call remains once it is over. The two phones are set up once and used by nearly all tests in
 * turn, so every test has to leave both free; expectFree waits for that. Functions run inside the
 * pages tell about microphones, cameras and connections, and they need `prepare` on a page before
 * its calls. Ann's phone goes through a line of its own, which one test cuts.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type * as Calls from './inside/calls'
import type * as Chat from './inside/chat'
import { asksBeforeLeaving } from './support/asks_before_leaving'
import { at, onTop } from './support/find'
import { inside, openLink } from './support/inside'
import { type Line, useLines } from './support/line'
import { secondWindow } from './support/second_window'
import { takesTapsAtOnce } from './support/takes_taps_at_once'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
const newLine = useLines(town)
const on = inside<typeof Calls>('calls')
const onChat = inside<typeof Chat>('chat')

const control = (name: string) => at(`call_session_control_${name}`)
const page = at('call_session_page')
let line: Line
let ann: Resident
let bo: Resident

/** Ann in her chat with Bo, who is somewhere else. */
beforeAll(async () => {
  // Ann is given the port of the line, Bo goes to the town directly. So cutting the line takes the
  // network from her alone.
  line = await newLine()
  ;[ann, bo] = await Promise.all([town.resident(line.port), town.resident()])
  await openChat()
  await prepare(bo)
})

/** From now on what its calls open is counted. */
const prepare = (phone: Page) => on(phone, () => {})

async function openChat(): Promise<void> {
  await openLink(ann, `/chat/detail?targetUserId=${bo.userId}`)
  await prepare(ann)
}

/**
 * Returns when Bo's phone shows the button to answer, that is, while it rings. Ann has to be in
 * the chat already.
 */
async function call(name: '语音通话' | '视频通话'): Promise<void> {
  await ann.tap(at('chat_detail_shortcut_语音/视频'))
  await ann.getByRole('dialog').getByText(name, { exact: true }).tap()
  await bo.waitForSelector(control('answer'))
}

const lights = (phone: Page) => on(phone, (calls) => calls.lights())

/** Neither has anything of a call any more. */
async function expectFree(): Promise<void> {
  // The end reaches the two phones at different times, so every sign is waited for: the page is
  // gone, no microphone or camera is on, and closing the window asks no question.
  for (const phone of [ann, bo]) {
    await phone.waitForSelector(page, { state: 'detached' })
    await expect.poll(() => lights(phone)).toBe(0)
    await expect.poll(() => asksBeforeLeaving(phone)).toBe(false)
  }
}

test('two people talk, one does something else meanwhile, and their chat keeps how long it was', async () => {
  await call('语音通话')
  await ann.getByText('邀请已发出').waitFor()
  await bo.tap(control('answer'))
  await Promise.all([ann, bo].map((phone) => on(phone, ({ untilHeard }) => untilHeard())))
  await ann.tap(control('microphone'))
  // Without a picture the microphone is the one device in use, and resting it must switch the
  // device itself off, not just send silence.
  await expect.poll(() => lights(ann)).toBe(0)
  await expect.poll(() => on(bo, ({ listen }) => listen(800))).toBe(0)
  await ann.tap(control('microphone'))
  await on(bo, ({ untilHeard }) => untilHeard())

  // Going back closes the page of the call, not the call: the window still asks before it is left,
  // and the small overlay leads back to the controls.
  await ann.goBack()
  await ann.waitForSelector(page, { state: 'detached' })
  expect(await asksBeforeLeaving(ann)).toBe(true)
  await ann.fill(at('chat_detail_input'), '边打边说')
  await ann.getByTitle('发送', { exact: true }).tap()
  await ann.tap(at('call_mini_overlay'))
  await ann.tap(control('hangup'))
  await readToast(bo, '对方已挂断')
  await expectFree()
  // A tap on the card that the call left in the chat calls again; who is called goes back, and so refuses.
  await ann.getByText(/通话时长 \d\d:\d\d/).tap()
  await bo.waitForSelector(control('answer'))
  await bo.goBack()
  await readToast(ann, '对方已拒绝')
  await expectFree()
})

test('a tap of the moment in which a call comes neither takes nor refuses it', async () => {
  // Started before the call and awaited after it, because the buttons it watches don't exist yet.
  // Awaiting it first would hold up the call that brings them.
  const atOnce = Promise.all(['answer', 'reject'].map((name) => takesTapsAtOnce(bo, control(name))))
  await call('语音通话')
  expect(await atOnce).toEqual([false, false])
  // The same button works a little later, so the early taps were passed over and the call was
  // still there.
  await bo.tap(control('reject'))
  await expectFree()
})

test('two people see each other; pictures change places and cameras rest without a stop', async () => {
  await call('视频通话')
  await bo.tap(control('answer'))
  // A picture plays if its time has moved on within 300 ms; a frozen one gives false.
  const plays = (phone: Page, stage: 'primary' | 'secondary') =>
    phone.locator(at(`call_session_${stage}_video`)).evaluate(async (video) => {
      const { currentTime } = video as HTMLVideoElement
      await new Promise((wait) => setTimeout(wait, 300))
      return (video as HTMLVideoElement).currentTime > currentTime
    })
  for (const phone of [ann, bo])
    for (const stage of ['primary', 'secondary'] as const)
      await expect.poll(() => plays(phone, stage)).toBe(true)

  const large = () => ann.locator(at('call_session_primary_video')).boundingBox()
  const before = await large()
  // Handles to the elements themselves, not a new search. If the pictures were built again on
  // changing places, these would keep their old keys and the comparison below would fail.
  const videos = await ann.locator('video').elementHandles()
  const places = () => Promise.all(videos.map((video) => video.getAttribute('data-key')))
  const placesBefore = await places()
  await ann.tap(at('call_session_secondary_stage'))
  // The same elements: neither begins anew.
  await expect.poll(places).toEqual(placesBefore.toReversed())
  await expect.poll(() => Promise.all([plays(ann, 'primary'), plays(ann, 'secondary')])).toEqual([true, true])
  // Whichever picture is the large one now has to fill the same box as the one before.
  await expect.poll(large).toEqual(before)

  // After the change Ann's own picture is the large one on her phone, and on Bo's she is the large
  // one as well. That is why the placeholder is awaited as primary on both.
  await ann.tap(control('camera'))
  await Promise.all([
    ann.waitForSelector(at('call_session_primary_placeholder')),
    bo.waitForSelector(at('call_session_primary_placeholder')),
  ])
  // One device is left: the microphone goes on while the camera rests.
  await expect.poll(() => lights(ann)).toBe(1)
  await ann.tap(control('camera'))
  await ann.tap(at('call_session_turn_camera_button'))
  await expect.poll(() => plays(bo, 'primary')).toBe(true)
  await bo.tap(control('hangup'))
  await expectFree()
})

test('ten calls, some given up on the way, leave nothing behind', async () => {
  // What could pile up: connections not yet closed, pages in the document and video elements.
  const sizeOf = (phone: Page) =>
    on(phone, ({ connections }) => ({
      lines: connections.filter(({ connectionState }) => connectionState !== 'closed').length,
      pages: document.querySelectorAll('[data-route]').length,
      videos: document.querySelectorAll('video').length,
    }))
  const before = await Promise.all([sizeOf(ann), sizeOf(bo)])
  // Even rounds hang up 0, 80, 160, 240 and 320 ms after the start, odd ones after Bo has answered
  // and Ann has her controls.
  for (let time = 0; time < 10; time++) {
    // `void` drops the promise, so the evaluation doesn't wait for the call to be set up.
    // Otherwise giving it up halfway would be impossible.
    await on(
      ann,
      ({ manager }, targetUserId) => void manager.startOutgoingCall({ targetUserId, mediaMode: 'video' }),
      bo.userId,
    )
    // Every second call is given up at another moment of its way in.
    if (time % 2 === 0) await ann.waitForTimeout(time * 40)
    else {
      await bo.tap(control('answer'))
      await ann.waitForSelector(control('microphone'))
    }
    await on(ann, ({ manager }) => manager.call?.hangUp())
    // Bo must be rid of this call before the next one is made to him.
    await bo.waitForSelector(page, { state: 'detached' })
  }
  await expectFree()
  await expect.poll(() => Promise.all([sizeOf(ann), sizeOf(bo)])).toEqual(before)
})

test('when one of them loses the network for good, both are free', async () => {
  town.expectErrors(/net::ERR|WebSocket|call action failed/)
  await call('语音通话')
  await bo.tap(control('answer'))
  await ann.waitForSelector(control('microphone'))
  // Nobody hangs up here. Both sides have to notice by themselves that the connection is gone.
  line.set('cut')
  await expectFree()
  // The later tests use the same Ann, who needs her network again.
  line.set('open')
})

test('a call ends in the window that has it, though another one of the same phone hears of that', async () => {
  await call('语音通话')
  const other = await secondWindow(bo)
  await other.waitForSelector(onTop('/home'))
  // Connects the second window as well, so the news of the call's end reaches it too and could be
  // taken there by mistake.
  await onChat(other, ({ session }) => session.ensureConnected())
  await ann.tap(control('hangup'))
  await readToast(bo, '对方已取消通话')
  await expectFree()
  await other.close()
})

test('who left the app open over a new version can still be called', async () => {
  const cem = await town.newcomer()
  // The last of all that the home loads ahead once it has rested for a while.
  await (await cem.waitForResponse(/\/local_rtc_engine-[^/]*\.js$/)).finished()
  // From here on no script can be fetched any more, as after a new version has replaced the files.
  // Taking the call has to work with what is loaded, so this may come only after the engine has
  // arrived in full.
  await cem.route('**/*.js', (request) => request.fulfill({ status: 404 }))
  await on(
    ann,
    ({ manager }, targetUserId) => void manager.startOutgoingCall({ targetUserId, mediaMode: 'audio' }),
    cem.userId,
  )
  await cem.tap(control('answer'))
  await cem.tap(control('hangup'))
  await readToast(ann, '对方已挂断')
})

test('who reloads, closes the window or signs out leaves nobody waiting', async () => {
  await call('视频通话')
  await ann.reload()
  await readToast(bo, '对方已取消通话')
  await ann.waitForSelector(onTop('/home'))
  // The reload left Ann on the home and took the counting with it; openChat restores both, and
  // expectFree needs the counting.
  await openChat()
  await expectFree()

  await call('语音通话')
  await bo.tap(control('answer'))
  await ann.waitForSelector(control('microphone'))
  await bo.reload()
  // Bo's reload has thrown away what was prepared in his page, so it is done again before his
  // devices are asked about.
  await prepare(bo)
  await expectFree()

  await call('语音通话')
  await bo.tap(control('answer'))
  await ann.waitForSelector(control('microphone'))
  // Ends the login directly in the page during a call. The call must end with it, on Bo's side as
  // well.
  await onChat(ann, ({ users }) => users.clearLogin())
  await expectFree()
})
