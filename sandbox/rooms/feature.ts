/*
 * Registers the routes under /api/v1/live-rooms and starts the background work that belongs to
 * them. install fetches the services once; the handlers then take the room id, the caller and the
 * body out of a call, pass them to a service and mostly return its result as the answer. Actions
 * inside a room go through one table of commands that share an argument shape. A timer at the end
 * compares the floating banner with the one last seen.
 */
import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import type { UserCall } from '../core/api'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Banners } from '../system/banners'
import { HouseHosts } from './house_hosts'
import { OpenRooms } from './open_rooms'
import { OwnRooms } from './own_rooms'
import { showRankings } from './rankings'
import { cardOf, showRoom } from './room_card'
import { addRoomDesk } from './room_desk'
import { RoomTalk } from './room_talk'
import { RoomView } from './room_view'
import { Rooms } from './rooms'
import { roomThemes } from './sample_rooms'
import { type RoomCommand, Seats } from './seats'
import { Stays } from './stays'

const all = '/api/v1/live-rooms'
const one = `${all}/:id`

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const rooms = sandbox.service(Rooms)
  const view = sandbox.service(RoomView)
  const stays = sandbox.service(Stays)
  const seats = sandbox.service(Seats)
  const talk = sandbox.service(RoomTalk)
  const own = sandbox.service(OwnRooms)
  // The result isn't needed: asking for HouseHosts runs its constructor, which starts the look at
  // waiting applicants once a second.
  sandbox.service(HouseHosts)
  addRoomDesk(sandbox)
  const idOf = ({ params }: UserCall) => params.id ?? ''

  // OpenRooms is built anew for each request, because it fixes the reader's parted users and the
  // age limit for new rooms at construction.
  api.user('GET', all, ({ query, userId }) => {
    const { items, hasMore, ...page } = numberedPage(
      new OpenRooms(sandbox, userId),
      query.page,
      query.pageSize,
    )
    return { ...page, noMore: !hasMore, list: items.map((room) => showRoom(cardOf(room, accounts))) }
  })
  api.user('GET', `${all}/themes`, () => roomThemes)

  // Being in a room
  api.user('GET', one, (call) => stays.look(idOf(call), call.userId))
  api.user('POST', `${one}/join`, (call) => stays.join(idOf(call), call.session))
  api.user('POST', `${one}/leave`, (call) => {
    stays.leave(idOf(call), call.userId)
  })
  api.user('POST', `${one}/heartbeat`, (call) =>
    stays.beat(idOf(call), call.userId, readText(call.body.sessionId), readText(call.body.sessionRevision)),
  )
  api.user('POST', `${one}/rtc/token`, (call) => {
    const room = rooms.entered(idOf(call), call.userId)
    return view.rtcGrant(room, call.userId)
  })

  // What people do there
  const commands: Readonly<Record<string, (command: RoomCommand) => object>> = {
    'mic/apply': (command) => seats.apply(command),
    'mic/apply/cancel': (command) => seats.cancel(command),
    'mic/apply/approve': (command) => seats.approve(command),
    'mic/apply/reject': (command) => seats.reject(command),
    'seat/up': (command) => seats.up(command),
    'seat/down': (command) => seats.down(command),
    'seat/mute': (command) => seats.mute(command, true),
    'seat/unmute': (command) => seats.mute(command, false),
    'users/kick': (command) => seats.remove(command, false),
    'users/blacklist': (command) => seats.remove(command, true),
    messages: (command) => talk.say(command),
    'gifts/send': (command) => talk.give(command),
  }
  // The key is the rest of the path, so 'seat/mute' becomes POST /api/v1/live-rooms/:id/seat/mute.
  // The acting user comes from the call, so a body can't name somebody else as the one who acts.
  for (const [path, run] of Object.entries(commands)) {
    api.user('POST', `${one}/${path}`, (call) =>
      run({ roomId: idOf(call), userId: call.userId, body: call.body }),
    )
  }
  api.user('GET', `${one}/rankings`, (call) =>
    showRankings(sandbox, idOf(call), call.query.type ?? '', call.query.period ?? ''),
  )

  // One's own room
  api.user('GET', `${all}/mine`, ({ userId }) => own.find(userId))
  api.user('POST', `${all}/mine`, ({ userId, body }) => own.create(userId, body))
  api.user('PATCH', `${one}/settings`, (call) => own.edit(idOf(call), call.userId, call.body))
  api.user('POST', `${one}/open`, (call) => own.open(idOf(call), call.session))
  api.user('POST', `${one}/close`, (call) => own.close(idOf(call), call.userId))

  // When the floating banner changes, the phones in all rooms are told at once.
  const banners = () => JSON.stringify(sandbox.service(Banners).at('LIVE_ROOM_FLOATING'))
  // Read once at installation, so that the first tick tells the rooms nothing unless the banner
  // has changed since.
  let shown = banners()
  sandbox.every(500, () => {
    if (banners() === shown) return
    // Stored before the rooms are told, so that the next tick doesn't announce the same change
    // again. A change undone between two ticks goes unnoticed.
    shown = banners()
    rooms.tellBannerVersion(String(sandbox.now()))
  })
}
