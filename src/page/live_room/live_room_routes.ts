import type { PageEntry } from '../../lib_base/routers/page_entry'

export const routes: readonly PageEntry[] = [
  { name: '/live-room', load: async () => (await import('./live_room_page')).liveRoomPage },
]
