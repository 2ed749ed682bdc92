/*
 * Feeds ConversationRows by hand with engine lists and single messages, and checks what its rows
 * show. The first table follows one row's preview through a chain of steps that share the same
 * rows, because the newest message remembered from one step decides the next. The other two tests
 * cover the sort order and the replacing of the items array, whose identity tells whether anything
 * changed.
 */
import { expect, test } from 'vitest'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import type { ImConversation } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import { ConversationRows } from './conversation_rows'

/**
 * The words are also the messageUId, so two messages with different words are different messages.
 * The fields are spread last and can replace the defaults, such as targetId.
 */
const text = (words: string, sentTime: number, fields: object = {}): ImMessage => {
  const place = { conversationType: 'private', targetId: 'ann' } as const
  return { ...place, messageType: 'text', text: words, sentTime, messageUId: words, ...fields }
}
/**
 * A message of a kind that must not be previewed: note() drops it, and show() falls back to what
 * the row had before.
 */
const signal = { messageType: 'nativeCustom', messageIdentifier: 'VT:CallSignal' }
const chat = (targetId: string, fields: object = {}): ImConversation => ({
  conversationType: 'private',
  targetId,
  ...fields,
})
const listed = (lastMessage?: ImMessage) => [chat('ann', { lastMessage })]

/** What Ann's row shows after each step: a list of the engine, or a message that comes by. */
function previews(...steps: readonly (ImMessage | readonly ImConversation[])[]): readonly string[] {
  const rows = new ConversationRows()
  return steps.map((step) => {
    // Only a message has messageType; a list is an array and goes to show().
    if ('messageType' in step) rows.note(step)
    else rows.show(step, new Map())
    // Before the first list there is no row, which reads as an empty preview.
    return rows.items[0]?.lastMessageText ?? ''
  })
}

// In the first case 2 outlasts the older list, but the listed 3 makes the rows forget it, so the
// last list brings back 1. In the case of the two copies the phone's time is 9 and the service's
// is 1. The row must take over the listed copy, or the message sent at 2 would count as older than
// 9 and not show.
test.each<[string, readonly string[], readonly string[]]>([
  [
    'a message that the engine has yet to list stays',
    previews(
      listed(text('1', 1)),
      text('2', 2),
      listed(text('1', 1)),
      listed(text('3', 3)),
      listed(text('1', 1)),
    ),
    ['1', '2', '2', '3', '1'],
  ],
  ['a message that came before its row', previews(text('2', 2), listed(text('1', 1))), ['', '2']],
  [
    'a late one changes nothing',
    previews(listed(text('2', 2)), text('1', 1), listed(text('2', 2))),
    ['2', '2', '2'],
  ],
  [
    'hidden ones never show',
    previews(listed(text('1', 1)), text('', 2, signal), listed(text('', 2, signal))),
    ['1', '1', '1'],
  ],
  [
    'a message is no newer than its own copy, which has the time of the service',
    previews(
      listed(),
      text('1', 9, { localExtra: 'veltrano_im_local_key:1' }),
      listed(text('1', 1, { localExtra: 'veltrano_im_local_key:1' })),
      text('2', 2),
    ),
    ['', '1', '1', '2'],
  ],
  [
    'of two at the same time the one that came by',
    previews(listed(text('1', 1)), text('2', 1), listed(text('1', 1))),
    ['1', '2', '2'],
  ],
])('%s', (_, shown, expected) => {
  expect(shown).toEqual(expected)
})

test('pinned ones stand first, then the latest, then by their keys', () => {
  const rows = new ConversationRows()
  const order = () => rows.items.map((row) => row.targetUserId).join('')
  const conversations = [
    chat('b', { operationTime: 5 }),
    chat('a', { operationTime: 5 }),
    chat('c', { operationTime: 9 }),
    chat('d', { operationTime: 1, top: true }),
  ]
  // There are no messages yet, so operationTime sorts: d is pinned, c has 9, and a and b tie at 5
  // and fall back to their ids.
  rows.show(conversations, new Map())
  expect(order()).toBe('dcab')
  // The message at 10 lifts b over c with its 9, but not over the pinned d.
  rows.note(text('在吗', 10, { targetId: 'b' }))
  expect(order()).toBe('dbca')
  // The row at index 3 is a. Once pinned it is compared with d by time, and its 5 beats d's 1.
  rows.change(rows.items[3]!.id, { top: true })
  expect(order()).toBe('adbc')
})

test('a profile that changes nothing to be seen leaves the rows alone', () => {
  const rows = new ConversationRows()
  rows.show([chat('ann')], new Map())
  const learn = (json: object) => {
    // introduce() assigns a new array only if some row was replaced, so comparing identity is
    // enough.
    const before = rows.items
    rows.introduce(new Map([['ann', ImChatProfile.fromJson({ userId: 'ann', roles: [], ...json })]]))
    return rows.items !== before
  }
  // Gender is not among the looks that are compared, so the second profile is ignored; the other
  // two change the name.
  expect([{ nickname: '安' }, { nickname: '安', gender: 'FEMALE' }, { nickname: '安安' }].map(learn)).toEqual(
    [true, false, true],
  )
  expect(rows.items[0]?.displayName).toBe('安安')
})
