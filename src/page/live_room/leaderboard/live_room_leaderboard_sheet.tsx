/*
 * Opens a bottom sheet over the given page and embeds the leaderboard page in it, with arguments
 * taken from the room.
 */
import { EmbeddedPage } from '../../../lib_base/routers/embedded_page'
import type { Route } from '../../../lib_base/routers/route'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { buildLiveRoomLeaderboardRouteArgs } from '../../../model/live_room/lists/live_room_leaderboard'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import css from './live_room_leaderboard_sheet.module.css'

/** Who is ahead in the room. The boards scroll and swipe themselves, so the sheet doesn't follow the finger. */
export async function showLiveRoomLeaderboardSheet(page: Route, room: LiveRoomViewData): Promise<void> {
  // Built once, before the sheet opens, so a newer room record doesn't change them while it is up.
  const args = buildLiveRoomLeaderboardRouteArgs(room)
  await XDialog.showBottomSheet({
    page,
    barrierLabel: '房间排行榜',
    enableDrag: false,
    // The embedded page knows nothing of the sheet; its `onClosed` is what takes the sheet away.
    builder: (sheet) => (
      <div class={css.sheet} data-key="live_room_leaderboard_sheet">
        <EmbeddedPage name="/home/leaderboard" args={args} onClosed={() => sheet.close()} />
        <i class={css.handle} />
      </div>
    ),
  })
}
