import { Accounts } from '../accounts/accounts'
import { Dice } from '../core/dice'
import { memberOf, type Room } from '../rooms/room'
import { Rooms } from '../rooms/rooms'
import { Stays } from '../rooms/stays'
import type { Neighbour } from './neighbour'
import type { TownLife } from './town_life'

/** Who comes again within that time is no guest any more. */
const VISIT_MS = 30 * 60_000
const smallGifts = ['heart', 'lollipop', 'tea']

/** When somebody comes into a room, one of those there says a word, and now and then another gives a small gift. */
export function greetGuests(town: TownLife): void {
  const { sandbox } = town
  const rooms = sandbox.service(Rooms)
  /** When each was greeted, by room and user. */
  const greeted = new Map<string, number>()
  /** What was said to each, in all rooms. */
  const heard = new Map<string, readonly string[]>()

  town.hear(sandbox.service(Stays).entered, ({ roomId, userId }) => {
    const room = rooms.find(roomId)
    const [visit, now] = [`${roomId} ${userId}`, sandbox.now()]
    if (!room || town.isNeighbour(userId) || (greeted.get(visit) ?? 0) > now - VISIT_MS) return
    greeted.set(visit, now)
    const dice = Dice.for(roomId, userId)
    const [speaker, giver] = dice.shuffle(room.members.map((each) => each.userId).filter(town.isHere))
    const soon = (who: string | undefined, seconds: number, run: (me: Neighbour, room: Room) => void) => {
      if (who === undefined) return
      town.plan(`greet ${who} ${visit}`, who, now, seconds, (me) => {
        const later = rooms.find(roomId)
        if (later && memberOf(later, userId)) run(me, later)
      })
    }
    const path = `/api/v1/live-rooms/${roomId}`
    soon(speaker, dice.roll(4, 8), (me) => {
      const name = sandbox.service(Accounts).nameOf(userId)
      const earlier = heard.get(userId) ?? []
      const content = me.wordsFor('welcome', visit, { name }, earlier)
      heard.set(userId, [...earlier, content])
      me.call('POST', `${path}/messages`, { content })
    })
    if (dice.roll(1, 2) === 1) return
    soon(giver, dice.roll(12, 30), (me, { seats }) => {
      const seated = seats.map((seat) => seat.userId).filter((id) => id !== '' && id !== me.userId)
      me.call('POST', `${path}/gifts/send`, {
        giftId: dice.pick(smallGifts),
        quantity: 1,
        receiverUserIds: [seated.includes(userId) ? userId : seated[0]],
        clientRequestId: `${visit} ${now}`,
      })
    })
  })
}
