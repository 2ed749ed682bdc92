import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { ImInbox } from './im_inbox'
import type { ImStore } from './im_store'
import type { ImDelivery } from './im_transport'

test('room events reach the app without a look into the device’s storage, numbered messages through it', async () => {
  const heard: unknown[] = []
  let transactions = 0
  const store = {
    async receive(batch: readonly ImDelivery[]) {
      transactions++
      await settle()
      return batch
    },
  } as unknown as ImStore
  const inbox = new ImInbox(
    {
      store,
      isKept: () => true,
      acknowledge: (seq) => heard.push(`ack ${seq}`),
      onMessage: ({ targetId }) => heard.push(targetId),
    },
    new FakeClock(),
  )
  const message = (targetId: string) =>
    ({ conversationType: 'private', targetId, messageType: 'text', text: '' }) as const
  const events = Array.from({ length: 200 }, (_, at) => `${at}`)
  for (const event of events) {
    inbox.add([{ message: message(event) }])
    await settle()
  }
  expect([heard.splice(0), transactions]).toEqual([events, 0])

  inbox.add([{ seq: 1, message: message('a') }])
  inbox.add([{ message: message('b') }])
  await settle()
  await settle()
  expect([heard, transactions]).toEqual([['ack 1', 'a', 'b'], 1])
})
