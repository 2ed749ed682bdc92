import { expect, test } from 'vitest'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'
import { GiftReceiverChoice } from './gift_receiver_choice'

const seats = (ids: string) => [...ids].map((userId) => ({ userId }) as LiveRoomSeatData)
const chosen = (choice: GiftReceiverChoice) => choice.selectedIds.join('')

test.each([
  ['nobody in particular', 'abc', '', 'a'],
  ['somebody on a seat', 'abc', ' b ', 'b'],
  ['somebody who has no seat', 'abc', 'x', ''],
  ['an empty room', '', '', ''],
])('a sheet that is opened for %s', (_, ids, initialId, selected) => {
  expect(chosen(new GiftReceiverChoice(seats(ids), initialId))).toBe(selected)
})

test('some get the gift, or all; one always does, unless the sheet is for somebody in particular', () => {
  const choice = new GiftReceiverChoice(seats('abc'))
  choice.toggle('b')
  expect([chosen(choice), choice.isEveryone]).toEqual(['ab', false])
  choice.toggleAll()
  expect([chosen(choice), choice.isEveryone]).toEqual(['abc', true])
  choice.toggleAll()
  choice.toggle('a')
  expect(chosen(choice)).toBe('a')
  // Who was taken out doesn't come back with the next one, and isn't paid for.
  choice.toggle('b')
  expect(chosen(choice)).toBe('b')

  const forBo = new GiftReceiverChoice(seats('abc'), 'b')
  forBo.toggle('b')
  forBo.toggle('x')
  expect(chosen(forBo)).toBe('')
})
