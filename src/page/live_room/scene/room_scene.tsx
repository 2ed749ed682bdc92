/*
 * Chooses what a room's page shows from the kind of view data it gets. The entry background comes
 * first, then the audio room for its own class of data, and a plain page with texts for everything
 * else. That plain page serves two cases, a room still known only as a preview and a room of
 * another type, and textsFor words them differently. Its two buttons both toggle the pager's
 * switch panel, so the user can move on from there.
 */
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import { LineIcon } from '../../common/icons/line_icon'
import type { VisitProps } from '../visit'
import { Audio11SeatRoomScene } from './audio_11_seat_room_scene'
import { LiveRoomEntryBackgroundOnlyView } from './room_background'
import css from './room_scene.module.css'

export interface RoomSceneProps extends VisitProps {
  /** The page's width as a multiple of 375, for which sizes are given. */
  readonly scale: number
  /**
   * Holds the base type; RoomScene narrows it by class before the audio scene gets it.
   */
  readonly viewData: LiveRoomViewData
}

/** The view for the room's type; only a background while the room is being entered. */
export function RoomScene(props: RoomSceneProps) {
  const { viewData, room } = props
  if (room.entry.shouldShowEntryBackgroundOnly(viewData.summary.roomId)) {
    return <LiveRoomEntryBackgroundOnlyView summary={viewData.summary} />
  }
  // Tests the class, not typeSpec.type, because only instanceof also narrows the type. The
  // narrowed viewData is then passed after the spread, so that it replaces the wider one in props.
  if (!(viewData instanceof Audio11SeatRoomViewData)) return <UnsupportedRoomScene {...props} />
  return <Audio11SeatRoomScene {...props} viewData={viewData} />
}

const screenPath = 'M4 7.5h16v11H4zM8.5 3.5 12 7.5l3.5-4M10.5 10.8l4 2.2-4 2.2z'
const signalPath =
  'M7.8 16.2a6 6 0 1 1 8.4 0M4.9 19a10 10 0 1 1 14.2 0M12 10.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3z'
const menuPath = 'M4 7h16M4 12h16M4 17h16'
const swapPath = 'M4 8.5h15M15.5 5 19 8.5 15.5 12M20 15.5H5M8.5 12 5 15.5 8.5 19'
/**
 * Announcements that count as no announcement at all. textsFor searches for them inside the room's
 * text, so a longer announcement that contains one of them is replaced too.
 */
const placeholderAnnouncements = [
  '真实页面还未落地',
  '先验证房型分发',
  '本轮先保留',
  '兜底状态',
  '会替换成真实视频房布局',
]

interface PlaceholderTexts {
  readonly subtitle: string
  readonly title: string
  readonly description: string
  readonly others: string
}

/**
 * Picks the texts in a fixed order: preview, unknown type, any other type. The preview has to come
 * first, or a room whose type isn't known yet would be called unavailable while it is still
 * connecting.
 */
function textsFor(
  { summary, typeSpec, announcement }: LiveRoomViewData,
  isPreview: boolean,
): PlaceholderTexts {
  const { type, displayName: subtitle } = typeSpec
  // Trimmed, so that an announcement of mere spaces counts as empty both in the preview and below.
  const words = announcement.trim()
  if (isPreview) {
    return {
      subtitle: summary.tagText.trim() || '连接中',
      title: '正在进入房间',
      description: words || '正在同步房间信息，请稍候。',
      others: '房间连接中',
    }
  }
  if (type === 'unknown') {
    return {
      subtitle,
      title: '当前房间暂不可用',
      description: '当前房间暂时不可用，请返回列表选择其他房间。',
      others: '请返回列表选择其他房间',
    }
  }
  // The empty test is needed as well, since no placeholder text is found in an empty string and
  // the description would stay blank.
  const isPlaceholder = words === '' || placeholderAnnouncements.some((text) => words.includes(text))
  return {
    subtitle,
    title: subtitle,
    description: isPlaceholder ? '当前房间暂不支持语音互动，可继续浏览房间信息或切换其他房间。' : words,
    others: '可切换其他房间继续浏览',
  }
}

/** Stands for a room that this app can't show, or knows only by name yet, with a way on. */
function UnsupportedRoomScene({ viewData, room: { pager } }: RoomSceneProps) {
  const { roomId, roomName } = viewData.summary
  // Decides both the texts and the icon: signalPath for a preview, screenPath for a room that
  // can't be shown.
  const isPreview = pager.isPreview(roomId)
  const texts = textsFor(viewData, isPreview)
  return (
    <div class={css.unsupported}>
      <header>
        <div>
          <h1 data-key={`live_room_title_${roomId}`}>{roomName}</h1>
          <small>{texts.subtitle}</small>
        </div>
        <button
          type="button"
          aria-label="房间菜单"
          data-key={`live_room_top_menu_button_${roomId}`}
          onClick={() => pager.toggleSwitchPanel()}
        >
          <LineIcon path={menuPath} size={22} />
        </button>
      </header>
      <section>
        <span class={css.tile}>
          <LineIcon path={isPreview ? signalPath : screenPath} size={38} />
        </span>
        <h2 data-key={`live_room_unsupported_label_${roomId}`}>{texts.title}</h2>
        <p>{texts.description}</p>
      </section>
      <footer>
        <span>{texts.others}</span>
        <button
          type="button"
          aria-label="切换房间"
          data-key={`live_room_open_switch_panel_button_${roomId}`}
          onClick={() => pager.toggleSwitchPanel()}
        >
          <LineIcon path={swapPath} size={20} />
        </button>
      </footer>
    </div>
  )
}
