import { expect, test } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import type { ImGreeting, ImTransportOwner } from '../engine/im_transport'
import type { RongcloudKit } from './rongcloud_kit'
import { RongcloudTransport } from './rongcloud_transport'

test('a phone that was away for longer than messages wait begins with the service’s list', async () => {
  const clock = new FakeClock()
  let deliver = (_event: { messages: readonly unknown[] }) => {}
  let listCode = 0
  const chat = { conversationType: 1, targetId: 'bo' }
  const message = (sentTime: number) => ({
    ...chat,
    messageType: 'RC:TxtMsg',
    content: { content: `${sentTime}` },
    messageDirection: 2,
    sentTime,
    isCounted: true,
  })
  const kit = {
    Events: { MESSAGES: 'messages' },
    ChatroomEntryType: {},
    ConversationType: { PRIVATE: 1, SYSTEM: 6 },
    MessageDirection: { SEND: 1, RECEIVE: 2 },
    NotificationLevel: { NOT_MESSAGE_NOTIFICATION: 5 },
    init() {},
    addEventListener(event: string, listen: typeof deliver) {
      if (event === 'messages') deliver = listen
    },
    getServerTime: () => 9,
    getConversationListByTimestamp: async () => ({
      code: listCode,
      data: [{ ...chat, latestMessage: message(8), unreadMessageCount: 3, notificationLevel: 5 }],
    }),
  } as unknown as RongcloudKit

  let sync: ImGreeting['sync'] = async () => undefined
  const owner = {
    async greet(greeting: ImGreeting) {
      sync = greeting.sync
      return true
    },
  } as ImTransportOwner
  const loadKit = async () => kit
  const transport = new RongcloudTransport('token', owner, new Map(), { appKey: 'key', loadKit, clock })
  transport.setUp(kit)
  await transport.greet(kit)
  // The kit has counted this message, and the engine will, too.
  deliver({ messages: [message(8)] })

  const day = 24 * 3600 * 1000
  const after = (days: number) => sync({ store: 'rongcloud', seq: clock.now() - days * day, completeFrom: 1 })
  expect(await after(6)).toBeUndefined()
  expect(await after(7)).toMatchObject({
    sync: { completeFrom: 9 },
    conversations: [
      { targetId: 'bo', unreadCount: 2, notificationLevel: 'blocked', lastMessage: { text: '8' } },
    ],
  })
  // Where the service keeps no history, the phone's own stays.
  listCode = 25102
  expect(await after(7)).toBeUndefined()
})
