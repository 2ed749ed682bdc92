import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { ImService } from '../sandbox/im/im_service'
import { emptySeats } from '../sandbox/rooms/room'
import { Rooms } from '../sandbox/rooms/rooms'
import { RtcChannels } from '../sandbox/rtc/rtc_channels'
import type * as InRoom from './inside/rooms'
import { inside } from './support/inside'
import { type Resident, useTown } from './support/town'

const town = useTown()
const on = inside<typeof InRoom>('rooms')
let ann: Resident
let bo: Resident
let roomId: string
let otherRoomId: string

beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  const rooms = town.sandbox.service(Rooms)
  const [sample] = rooms.all()
  if (!sample) throw new Error('there are no rooms')
  const nobody = { seats: emptySeats, members: [], staff: {} }
  roomId = rooms.add({ ...sample, ...nobody, ownerUserId: ann.userId }).id
  otherRoomId = rooms.add({ ...sample, ...nobody, ownerUserId: bo.userId }).id
})

const enter = (phone: Page) => on(phone, ({ enter }, roomId) => enter(roomId), roomId)
const heard = (phone: Page) => on(phone, ({ untilHeard }) => untilHeard())
const silent = (phone: Page) => expect.poll(() => on(phone, ({ listen }) => listen(500))).toBe(0)
const lights = (phone: Page) => on(phone, ({ lights }) => lights())
/** Who is there, and who sits where, as this phone has it. */
const seen = (phone: Page) => on(phone, ({ people }) => people())

test.each([
  ['what happens comes first', false],
  ['how it ends comes first', true],
])('two people come, sit, speak, are muted and go; of the news, %s', async (_, tellsEntriesFirst) => {
  town.sandbox.service(Rooms).tellsEntriesFirst = tellsEntriesFirst
  expect([await enter(ann), await enter(bo)]).toEqual(['', ''])
  await expect.poll(() => seen(ann)).toEqual({ members: 2, seats: {} })
  await on(ann, ({ session }) => session.commands.upSeat('t', 0))
  await heard(bo)
  await expect.poll(() => seen(bo)).toEqual({ members: 2, seats: { 0: ann.userId } })
  expect(await lights(bo)).toBe(0)

  // Bo asks, Ann lets him up, and he is heard without touching anything.
  await on(bo, ({ session }) => session.commands.applyMic('t', 3))
  await expect.poll(() => on(ann, ({ applicants }) => applicants().length)).toBe(1)
  await on(ann, ({ session, applicants }) => session.commands.approveMicApply(applicants()[0]!, 't', 3))
  await heard(ann)
  await expect.poll(() => on(bo, ({ session }) => session.state.micApplyState)).toBe('approved')

  const seat = { seatIndex: 3, userId: bo.userId }
  await on(ann, ({ session }, seat) => session.commands.muteSeat(seat), seat)
  await silent(ann)
  await expect.poll(() => lights(bo)).toBe(0)
  await on(ann, ({ session }, seat) => session.commands.unmuteSeat(seat), seat)
  await heard(ann)
  await on(ann, ({ session }, seat) => session.commands.downSeat(seat), seat)
  await silent(ann)
  await expect.poll(() => lights(bo)).toBe(0)
  await expect.poll(() => on(bo, ({ session }) => session.state.snapshot?.selfRole)).toBe('audience')
  await heard(bo)

  await on(bo, ({ session }) => session.leaveRoom())
  await expect.poll(() => seen(ann)).toEqual({ members: 1, seats: { 0: ann.userId } })
  await on(ann, ({ session }) => session.leaveRoom())
  expect([await lights(ann), town.sandbox.service(Rooms).find(roomId)?.members]).toEqual([0, []])
})

test('whatever somebody does with rooms, leaving leaves nothing behind', async () => {
  const { sandbox } = town
  // Commands in a room that the user has left again by then are refused.
  town.expectErrors(/语音厅/)
  const moves: Record<string, (roomIds: readonly string[]) => Promise<unknown>> = {
    enter: ([roomId]) => on(bo, ({ enter }, id) => void enter(id), roomId ?? ''),
    change: ([, roomId]) => on(bo, ({ enter }, id) => void enter(id), roomId ?? ''),
    sit: () => on(bo, ({ session }) => void session?.commands.upSeat('t', 1)),
    leave: () => on(bo, ({ session }) => void session?.leaveRoom()),
    reload: () => bo.reload(),
  }
  let state = 7
  const random = (below: number) => {
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
  const names = Object.keys(moves)
  for (let run = 0; run < 12; run++) {
    const story = ['enter', ...Array.from({ length: 5 }, () => names[random(names.length)] ?? '')]
    for (const name of story) {
      await moves[name]?.([roomId, otherRoomId])
      await new Promise((wait) => setTimeout(wait, random(2) * random(500)))
    }
    await on(
      bo,
      async ({ enter, session }, roomId) => {
        if (!session) await enter(roomId)
      },
      roomId,
    )
    await on(bo, ({ session }) => session.leaveRoom())
    const left = () =>
      [roomId, otherRoomId].flatMap((id) => [
        ...(sandbox.service(Rooms).find(id)?.members ?? []),
        ...sandbox.service(ImService).rooms.members(id),
        ...sandbox.service(RtcChannels).uidsIn(`room-${id}`),
      ])
    await expect.poll(left, { message: story.join(' ') }).toEqual([])
    const lines = () =>
      on(
        bo,
        ({ connections }) => connections.filter(({ signalingState }) => signalingState !== 'closed').length,
      )
    await expect.poll(() => Promise.all([lights(bo), lines()]), { message: story.join(' ') }).toEqual([0, 0])
  }
})
