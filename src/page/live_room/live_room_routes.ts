import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/live-room', load: async () => (await import('./live_room_page')).liveRoomPage },
]
