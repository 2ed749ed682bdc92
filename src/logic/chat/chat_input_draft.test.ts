/*
 * Follows a draft between the input field, the engine's store and the next opening of the chat.
 * The tests type through `onDraftChanged` and then let time pass, move the app to the background
 * or close the chat, since these are what gets a draft written. `draftOf` reads what the store has
 * by then, and `writes` counts how often it was touched, whether by saving or by clearing.
 */
import { beforeEach, expect, test } from 'vitest'
import { textWithout } from './chat_input_draft'
import { type ChatTown, chatTown, hold } from './fake_chat_town'

let town: ChatTown
beforeEach(async () => {
  town = await chatTown()
})

const chatWith = (draft: string) => ({ conversationType: 'private', targetId: 'ann', draft }) as const
const draftOf = () => town.engine.conversations[0]?.draft
const writes = () => town.engine.countOf('saveDraftMessage') + town.engine.countOf('clearDraftMessage')

test('what was written before comes back; what the opener proposes stands there only without it', async () => {
  town.engine.conversations = [chatWith('写到一半 ')]
  const chat = await town.open({ draftText: '你好，约吗' })
  // The revision goes up when the field's text is replaced from outside; here the stored draft has
  // done so once. Its trailing space is kept.
  expect([chat.draft.revision.value, chat.draft.text]).toEqual([1, '写到一半 '])
  chat.close()
  await town.clock.pass(0)
  // A draft that was only read isn't written back on closing.
  expect([draftOf(), writes()]).toEqual(['写到一半 ', 0])

  town.engine.conversations = []
  const other = await town.open({ draftText: '你好，约吗' })
  expect(other.draft.text).toBe('你好，约吗')
  other.close()
  await town.clock.pass(0)
  // The proposal was never typed, yet it is kept as a draft once the chat closes.
  expect(draftOf()).toBe('你好，约吗')
})

test('a draft that is read late touches nothing that was typed, and closing early erases nothing', async () => {
  town.engine.conversations = [chatWith('旧')]
  const answer = hold(town.engine, 'getDraftMessage')
  const hurried = await town.open()
  // Closed before its draft was read: its field is empty only because nothing has come yet, and
  // that must not be stored.
  hurried.close()
  const chat = await town.open()
  chat.draft.onDraftChanged('新')
  answer()
  await town.clock.pass(0)
  // Revision 0 shows that the late 旧 never entered the field. The store still has it until the
  // pause after typing is over.
  expect([chat.draft.revision.value, chat.draft.text, draftOf()]).toEqual([0, '新', '旧'])
  await town.clock.pass(600)
  expect(draftOf()).toBe('新')
})

test('typing is written once it pauses, when the app goes to the background, and when the chat closes', async () => {
  const chat = await town.open()
  for (const text of ['一', '一二', '一二三']) {
    chat.draft.onDraftChanged(text)
    // Half a second is too short to count as a pause, so each new text starts the wait again. 100
    // ms after the third such step, 600 ms from the last text, the single write is done.
    await town.clock.pass(500)
  }
  expect(writes()).toBe(0)
  await town.clock.pass(100)
  expect([draftOf(), writes()]).toEqual(['一二三', 1])
  chat.draft.onDraftChanged('四')
  // Going to the background doesn't wait for the pause, as the page may not come back.
  await town.move('hidden')
  expect([draftOf(), writes()]).toEqual(['四', 2])
  // A single space counts as no text, so closing clears the draft.
  chat.draft.onDraftChanged(' ')
  chat.close()
  await town.clock.pass(0)
  expect([draftOf(), writes()]).toEqual(['', 3])
})

test('a page that is reloaded in the middle of a word still has it', async () => {
  town.engine.conversations = [chatWith('旧')]
  const chat = await town.open()
  chat.draft.onDraftChanged('新')
  // The save gets no answer while the page goes away, so the text has to survive without it. The
  // old chat isn't closed either, as in a reload.
  town.engine.silent.add('saveDraftMessage')
  await town.move('hidden')
  town.engine.silent.clear()
  await town.move('resumed')
  const next = await town.open()
  // The rescued text wins over the older 旧 in the store, and is written there afterwards.
  expect([next.draft.text, draftOf()]).toEqual(['新', '新'])
  next.draft.onDraftChanged('')
  next.close()
  await town.clock.pass(0)
  // Once the field was emptied, the rescued copy must not bring the text back.
  expect((await town.open()).draft.text).toBe('')
})

test('what is written when the session ends is there after the next sign-in', async () => {
  const chat = await town.open()
  chat.draft.onDraftChanged('写到一半')
  // The store refuses the draft, and the chat closes without having saved it; the next opening
  // must find it nevertheless.
  town.engine.failures.saveDraftMessage = 33001
  await town.clock.pass(600)
  chat.close()
  delete town.engine.failures.saveDraftMessage
  expect((await town.open()).draft.text).toBe('写到一半')
})

test('a text leaves the field once its message stands in the chat; what is typed meanwhile stays', async () => {
  const chat = await town.open({ draftText: '你好' })
  const goOut = hold(town.engine, 'sendMessage')
  const sent = chat.sending.sendText('你好')
  chat.draft.onDraftChanged('你好，在吗')
  goOut()
  await sent
  await town.clock.pass(600)
  // Only what was sent is taken out: 你好，在吗 without 你好 leaves ，在吗, in the field and in the store.
  expect([chat.draft.text, draftOf()]).toEqual(['，在吗', '，在吗'])
})

test.each([
  ['comes back into an empty field', '', '你好'],
  ['doesn’t disturb what is written there by then', '在吗', '在吗'],
])('a text that fails %s', async (_, typed, shown) => {
  const chat = await town.open({ draftText: '你好' })
  let fail = () => {}
  // Saving succeeds at once, which puts the message into the chat; the failure waits until the
  // test calls `fail`.
  town.engine.sendMessage = async (message, callback) => {
    callback.onSaved(message)
    fail = () => callback.onSent(1, message)
    return 0
  }
  const sent = chat.sending.sendText('你好')
  await town.clock.pass(0)
  // The field and the store are empty as soon as the message stands in the chat, before it is
  // known whether it goes out.
  expect([chat.draft.text, draftOf()]).toEqual(['', ''])
  chat.draft.onDraftChanged(typed)
  fail()
  await sent
  await town.clock.pass(600)
  expect([chat.draft.text, draftOf()]).toEqual([shown, shown])
})

test('who leaves while a text goes out finds it in its message, not in the field, also when it fails', async () => {
  const chat = await town.open({ draftText: '你好' })
  let arrive = () => {}
  town.engine.sendMessage = async (message, callback) => {
    callback.onSaved(message)
    arrive = () => callback.onSent(1, message)
    return 0
  }
  const sent = chat.sending.sendText('你好')
  await town.clock.pass(0)
  chat.close()
  const next = await town.open()
  expect(next.draft.text).toBe('')
  next.draft.onDraftChanged('新')
  await town.clock.pass(600)
  // The failure reaches a chat that is closed. It must neither put 你好 back nor write over what the
  // next chat has stored.
  arrive()
  expect(await sent).toBe(false)
  await town.clock.pass(600)
  expect(draftOf()).toBe('新')
})

// The sent text is taken off the front only, and spaces around the whole don't matter. 你 好 doesn't
// begin with 你好 and stays as it is, as does a text from which nothing was sent.
test.each([
  ['你好', '你好', ''],
  ['  你好 ', '你好', ''],
  ['你好呀', '你好', '呀'],
  ['你 好', '你好', '你 好'],
  ['呀', '', '呀'],
])('"%s" without "%s" is "%s"', (text, sent, rest) => {
  expect(textWithout(text, sent)).toBe(rest)
})
