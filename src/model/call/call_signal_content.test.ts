/*
 * Checks that call signals are read leniently, built with the right caller from either side, and
 * come back unchanged from a chat message's text.
 */
import { expect, test } from 'vitest'
import type { ImMessage } from '../../platform/im/im_message'
import { callSignalForMessage } from '../im/im_custom_messages'
import { CallSignalContent } from './call_signal_content'

// Covers case and spaces, the old `HANGUP` alias, snake-case names and numbers in text.
// 'constructor' must fall back to 'invite', since every object inherits that name, and a null
// `callId` gives way to `call_id`.
test.each([
  [{ type: ' HangUp ' }, { type: 'end' }],
  [
    { type: 'End', mediaMode: 'voice' },
    { type: 'end', mediaMode: 'audio' },
  ],
  [{ type: 'constructor' }, { type: 'invite' }],
  [
    { media_mode: 'Audio_Video', callId: null, call_id: ' c ' },
    { type: 'invite', mediaMode: 'video', callId: 'c' },
  ],
  [
    { callId: 'new', call_id: 'old', callerAgoraUid: '7' },
    { callId: 'new', callerAgoraUid: 7 },
  ],
  [{ sentAtMillis: '1700000000000' }, { sentAtMillis: 1_700_000_000_000 }],
])('a signal reads leniently: %o', (json, expected) => {
  // Compares only the listed fields, as a missing `sentAtMillis` is filled from the clock.
  expect(CallSignalContent.fromJson(json)).toMatchObject(expected)
})

test('every signal names who called, whoever sends it, and says the same after its way', () => {
  const [ann, bo] = [
    { userId: 'ann', agoraUid: 1 },
    { userId: 'bo', agoraUid: 2 },
  ]
  const call = { callId: 'c', mediaMode: 'video', channelId: 'ch', agoraAppId: 'app', token: 't' } as const
  // Bo sends this as the callee, so Ann, his peer, must come out as caller with number 1.
  const accept = CallSignalContent.of({ ...call, isCaller: false, local: bo, peer: ann }, 'accept', 5)
  // Pins the order of the keys too, and that the token isn't sent.
  expect(Object.entries(accept.toJson()).flat().join(' ')).toBe(
    'version 1 type accept callId c mediaMode video callerUserId ann calleeUserId bo channelId ch agoraAppId app callerAgoraUid 1 calleeAgoraUid 2 sentAtMillis 5',
  )
  expect([accept.peerUserId(' bo '), accept.peerUserId('ann')]).toEqual(['ann', 'bo'])
  const message = { messageType: 'nativeCustom', messageIdentifier: 'VT:CallSignal', fields: {} }
  // Without `fields`, the signal has to be read from the JSON in `content`.
  const inText = { ...message, fields: undefined, content: JSON.stringify(accept.toJson()) }
  expect(callSignalForMessage(inText as unknown as ImMessage)).toEqual(accept)
  expect(callSignalForMessage({ ...message, messageIdentifier: 'KQ:Gift' } as unknown as ImMessage)).toBe(
    undefined,
  )
})
