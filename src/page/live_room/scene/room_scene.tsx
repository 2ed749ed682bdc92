import { LoadAssetImage, LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { Audio11SeatRoomViewData, type LiveRoomViewData } from '../../../model/live_room/live_room_view_data'
import { LineIcon } from '../../common/icons/line_icon'
import type { VisitProps } from '../visit'
import { Audio11SeatRoomScene } from './audio_11_seat_room_scene'
import css from './room_scene.module.css'

export interface RoomSceneProps extends VisitProps {
  /** Sizes are for a width of 375. */
  readonly scale: number
  readonly viewData: LiveRoomViewData
}

/** A room as its type asks, or only its colours while it is being entered. */
export function RoomScene(props: RoomSceneProps) {
  const { viewData, room } = props
  if (room.entry.shouldShowEntryBackgroundOnly(viewData.summary.roomId)) {
    return <LiveRoomEntryBackgroundOnlyView viewData={viewData} />
  }
  if (!(viewData instanceof Audio11SeatRoomViewData)) return <UnsupportedRoomScene {...props} />
  return <Audio11SeatRoomScene {...props} viewData={viewData} />
}

const LiveRoomEntryBackgroundOnlyView = ({ viewData: { summary } }: Pick<RoomSceneProps, 'viewData'>) => (
  <div class={css.entering} data-key={`live_room_entry_background_only_${summary.roomId}`}>
    {summary.coverUrl.trim() === '' ? (
      <LoadAssetImage url="assets/live_room/figma_bg_audio_room.webp" />
    ) : (
      <LoadImage url={summary.coverUrl.trim()} fadeInMs={0} />
    )}
  </div>
)

/** The app's own evening, and the room's picture over it. */
export const LiveRoomBackgroundLayer = ({ url }: { readonly url: string }) => (
  <div class={css.background}>
    <LoadAssetImage
      url="assets/live_room/figma_bg_audio_room.webp"
      dataKey="live_room_background_base_asset"
    />
    {url.trim() !== '' && <LoadImage url={url.trim()} />}
  </div>
)

const screenPath = 'M4 7.5h16v11H4zM8.5 3.5 12 7.5l3.5-4M10.5 10.8l4 2.2-4 2.2z'
const menuPath = 'M4 7h16M4 12h16M4 17h16'
const placeholderAnnouncements = [
  '真实页面还未落地',
  '先验证房型分发',
  '本轮先保留',
  '兜底状态',
  '会替换成真实视频房布局',
]

/** Stands for a room that this app can't show, with a way on. */
function UnsupportedRoomScene({ viewData, room: { pager } }: RoomSceneProps) {
  const { summary, typeSpec, announcement } = viewData
  const isUnknown = typeSpec.type === 'unknown'
  const words = announcement.trim()
  const isPlaceholder = words === '' || placeholderAnnouncements.some((text) => words.includes(text))
  return (
    <div class={css.unsupported}>
      <header>
        <div>
          <h1 data-key={`live_room_title_${summary.roomId}`}>{summary.roomName}</h1>
          <small>{typeSpec.displayName}</small>
        </div>
        <button
          type="button"
          aria-label="房间菜单"
          data-key={`live_room_top_menu_button_${summary.roomId}`}
          onClick={() => pager.toggleSwitchPanel()}
        >
          <LineIcon path={menuPath} size={22} />
        </button>
      </header>
      <section>
        <span class={css.tile}>
          <LineIcon path={screenPath} size={38} />
        </span>
        <h2 data-key={`live_room_unsupported_label_${summary.roomId}`}>
          {isUnknown ? '当前房间暂不可用' : typeSpec.displayName}
        </h2>
        <p>
          {isUnknown
            ? '当前房间暂时不可用，请返回列表选择其他房间。'
            : isPlaceholder
              ? '当前房间暂不支持语音互动，可继续浏览房间信息或切换其他房间。'
              : words}
        </p>
      </section>
      <button
        type="button"
        class={css.others}
        data-key={`live_room_open_switch_panel_button_${summary.roomId}`}
        onClick={() => pager.toggleSwitchPanel()}
      >
        {isUnknown ? '请返回列表选择其他房间' : '可切换其他房间继续浏览'}
      </button>
    </div>
  )
}
