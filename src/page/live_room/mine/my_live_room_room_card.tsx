import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { type MyLiveRoomInfo, myLiveRoomReviews } from '../../../model/live_room/mine/my_live_room_info'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { LiveRoomTag } from '../../common/live_room/live_room_tag'
import css from './my_live_room_room_card.module.css'

interface MyLiveRoomRoomCardProps {
  readonly room: MyLiveRoomInfo
  readonly onTap: () => void
}

/** The user's own room as it presents itself now. */
export function MyLiveRoomRoomCard({ room, onTap }: MyLiveRoomRoomCardProps) {
  const { reviewStatus } = room
  // The table gives an empty tag for a status that needs no pill, and the pill is then left out
  // altogether.
  const { tag } = myLiveRoomReviews[reviewStatus]
  return (
    <button type="button" class={css.card} data-key="my_live_room_room_card" onClick={() => onTap()}>
      <RoomCover coverUrl={room.coverUrl.trim()} />
      <span class={css.info}>
        <strong>{room.displayName || '我的语音房'}</strong>
        <span class={css.tags}>
          <span data-key="my_live_room_room_tag_lottie">
            <LiveRoomTag />
          </span>
          {tag !== '' && (
            <small class={css.pill} data-status={reviewStatus}>
              {tag}
            </small>
          )}
        </span>
        <span class={css.bottom}>
          <TopAvatars urls={room.memberAvatarUrls} />
          <span class={css.heat}>
            <LoadAssetImage url="assets/live_room/icons/my_live_room_heat_icon.svg" width={12} height={12} />
            <span>{room.resolvedHeatText}</span>
          </span>
        </span>
      </span>
    </button>
  )
}

/**
 * Compares with the empty string only, so the caller has to trim the URL first, as the card does.
 * A cover of blanks would otherwise be requested as an image.
 */
const RoomCover = ({ coverUrl }: { readonly coverUrl: string }) =>
  coverUrl === '' ? (
    <LoadAssetImage
      url="assets/home/party/room_cover_1.webp"
      width={96}
      height={96}
      borderRadius={10}
      dataKey="my_live_room_cover_fallback"
    />
  ) : (
    <HomeNetworkImage url={coverUrl} width={96} height={96} borderRadius={10} placeholderStyle="voice" />
  )

function TopAvatars({ urls }: { readonly urls: readonly string[] }) {
  // Blanks are dropped before the cut to four, so they use up no places: one blank URL followed by
  // five real ones still shows four avatars. Cutting first would leave three.
  const shown = urls
    .map((url) => url.trim())
    .filter((url) => url !== '')
    .slice(0, 4)
  // An empty span keeps the heat the second child of its line, as it is when there are avatars.
  if (shown.length === 0) return <span data-key="my_live_room_avatar_strip_empty" />
  return (
    <span class={css.avatars}>
      {shown.map((url) => (
        <HomeNetworkImage key={url} url={url} width={24} height={24} circular placeholderStyle="avatar" />
      ))}
    </span>
  )
}
