/*
 * Draws what lies behind a room's content: one picture during entry, two layers afterwards. Both
 * views pass the room's picture through roomPictureUrl first.
 */
import { LoadAssetImage, LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { roomPictureUrl } from '../pieces/live_room_image'
import css from './room_background.module.css'

/**
 * Used in two ways: during entry it replaces a cover whose URL comes out empty, and later it is
 * always drawn beneath the room's picture, so something shows before that picture has loaded.
 */
const ownBackground = 'assets/live_room/figma_bg_audio_room.webp'

/** The room's blurred cover, while the room is being entered. */
export const LiveRoomEntryBackgroundOnlyView = ({ summary }: Pick<LiveRoomViewData, 'summary'>) => (
  <div class={css.entering} data-key={`live_room_entry_background_only_${summary.roomId}`}>
    <LoadImage
      url={roomPictureUrl(summary.coverUrl) || ownBackground}
      fadeInMs={0}
      dataKey={`live_room_entry_blurred_background_${summary.roomId}`}
    />
  </div>
)

/** The app's own background, and the room's picture over it. */
export const LiveRoomBackgroundLayer = ({ url }: { readonly url: string }) => (
  <div class={css.background}>
    <LoadAssetImage url={ownBackground} dataKey="live_room_background_base_asset" />
    <LoadImage url={roomPictureUrl(url)} />
  </div>
)
