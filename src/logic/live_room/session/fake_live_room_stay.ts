import { LiveRoomTown } from './fake_live_room_town'

/** For tests: a phone in room a, with all that belongs to it. It looks at the room after each event about the user. */
export async function inRoom(town = new LiveRoomTown()) {
  const session = town.open()
  town.onEventAboutMe = () => void session.refreshSnapshot()
  const bound = session.bindRoom(town.previewOf('a'))
  await town.clock.pass(100)
  return { town, session, state: await bound }
}
