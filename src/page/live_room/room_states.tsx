/*
 * Draws the page that stands in for a room that can't be entered, and the small notice inside a
 * room that has trouble. The page takes its words from the entry's error and offers a retry. The
 * notice takes two steps: `noticeOf` chooses one from the entry and the audio state, and `Notice`
 * draws what it is given without knowing the cause.
 */
import type { ComponentChild } from 'preact'
import { Spinner } from '../../lib_base/widgets/basic/spinner'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import type { LiveRoomEntry } from '../../logic/live_room/live_room'
import { Audio11SeatRoomViewData } from '../../model/live_room/room/live_room_view_data'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { LineIcon } from '../common/icons/line_icon'
import css from './room_states.module.css'
import type { VisitProps } from './visit'

const doorPath = 'M4 20.5h16M6.5 20.5V4.8A1.3 1.3 0 0 1 7.8 3.5h8.4a1.3 1.3 0 0 1 1.3 1.3v15.7M14 12h.01'
const errorPath = 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 7.5v5.5M12 16.4h.01'
const againPath = 'M20 11a8 8 0 1 0-2.3 6.5M20 5v6h-6'
const wifiPath = 'M3 9.5a13 13 0 0 1 18 0M6.2 13a8.4 8.4 0 0 1 11.6 0M9.3 16.3a4 4 0 0 1 5.4 0M12 19.5h.01'
/**
 * The `M` begins a new stroke, so the slash can simply be added to the end of the other drawing.
 */
const noWifiPath = `${wifiPath}M4 3l16 18`

interface LoadErrorProps {
  readonly entry: LiveRoomEntry
  readonly onBack: () => void
}

/** The room lets nobody in, or is gone. */
export function LiveRoomLoadErrorView({ entry, onBack }: LoadErrorProps) {
  // `||` and not `??`, because a message that is blank after the trim must give the standard text,
  // too.
  const message = entry.viewStateError?.message?.trim() || '进入房间失败，请稍后重试'
  // A closed room is told from other failures only by these words in the message. It gets its own
  // icon, title and text, while any other message is shown as it came. A change of the wording at
  // its source would turn a closed room into a general failure here.
  const isClosed = message.includes('已关播')
  return (
    <div class={css.failed} data-key="live_room_error_view">
      <CommonAppBar
        appBarKey="live_room_error_app_bar"
        title={<span data-key="live_room_error_app_bar_title">语音房</span>}
        backgroundColor="transparent"
        backButtonKey="live_room_error_back_button"
        backButtonBackgroundColor="rgb(255 255 255 / 12%)"
        backIconColor="#ffffff"
        onBack={onBack}
      />
      <div class={css.middle}>
        <section class={css.card} data-key="live_room_error_card">
          <span class={css.tile}>
            <LineIcon path={isClosed ? doorPath : errorPath} size={34} />
          </span>
          <h2 data-key="live_room_error_title">{isClosed ? '房间已关播' : '进入房间失败'}</h2>
          <p data-key="live_room_error_description">
            {isClosed ? (
              '当前语音房已结束，暂时无法进入。可以返回列表看看其他正在热聊的房间。'
            ) : (
              <span data-key="live_room_error_message">{message}</span>
            )}
          </p>
          <XButton
            variant="primaryGradient"
            text="重新进入"
            icon={<LineIcon path={againPath} size={18} />}
            width={168}
            height={46}
            borderRadius={23}
            dataKey="live_room_error_retry_button"
            onPressed={() => void entry.retryCurrentRoom()}
          />
        </section>
      </div>
    </div>
  )
}

/** What is wrong with the room that one is in, one thing at a time. */
export function RoomNotices({ room }: Pick<VisitProps, 'room'>) {
  const notice = noticeOf(room)
  // The promo image counts only for a voice room. The result ends up as the `data-beside`
  // attribute, for the styles to use.
  const isBesidePromo = room.currentRoom instanceof Audio11SeatRoomViewData && room.floatingBanner?.hasImage
  return notice ? <Notice {...notice} isBesidePromo={isBesidePromo} /> : null
}

/**
 * The order of the checks is the priority: an entry error hides both audio notices, and a recovery
 * notice hides the one about network quality.
 */
function noticeOf({ entry, audio }: VisitProps['room']): NoticeProps | undefined {
  const { recoveryNotice, networkNotice, canRetryRtcRecovery } = audio
  if (entry.shouldShowInlineErrorState) {
    return {
      name: 'inline_error',
      title: '进入房间失败',
      text: entry.errorText || '请稍后重试',
      mark: <LineIcon path={errorPath} size={20} />,
      action: { text: '重新进入', run: entry.retryCurrentRoom },
    }
  }
  // The spread brings the notice's own words. When the user can retry, it shows the crossed-out
  // sign and a button; otherwise a spinner turns and there is nothing to press.
  if (recoveryNotice) {
    return {
      name: 'rtc_recovery_status',
      ...recoveryNotice,
      mark: canRetryRtcRecovery ? <LineIcon path={noWifiPath} size={20} /> : <Spinner size={18} stroke={2} />,
      action: canRetryRtcRecovery ? { text: '重试', run: () => audio.retryRtcRecovery() } : undefined,
    }
  }
  // With no notice left, `&&` passes the empty value on and `RoomNotices` draws nothing. This
  // notice has no action and so no button.
  return (
    networkNotice && {
      name: 'rtc_network_quality_status',
      ...networkNotice,
      mark: <LineIcon path={wifiPath} size={20} />,
    }
  )
}

/**
 * `name` goes into the data keys, so renaming a notice renames its keys as well.
 */
interface NoticeProps {
  readonly name: string
  readonly title: string
  readonly text: string
  readonly mark: ComponentChild
  readonly action?: { readonly text: string; readonly run: () => Promise<void> }
  readonly isBesidePromo?: boolean
}

/**
 * The button's key drops `_status`: `rtc_recovery_status` gives
 * `live_room_rtc_recovery_status_view` for the box but `live_room_rtc_recovery_retry_button` for
 * the button. `inline_error` has nothing to drop and stays whole.
 */
const Notice = ({ name, title, text, mark, action, isBesidePromo }: NoticeProps) => (
  <div
    class={css.notice}
    data-beside={isBesidePromo || undefined}
    data-key={`live_room_${name}_view`}
    role="status"
  >
    {mark}
    <div class={css.words}>
      <strong data-key={`live_room_${name}_title`}>{title}</strong>
      <span data-key={`live_room_${name}_text`}>{text}</span>
    </div>
    {action && (
      <button
        type="button"
        class={css.again}
        data-key={`live_room_${name.replace('_status', '')}_retry_button`}
        onClick={() => void action.run()}
      >
        {action.text}
      </button>
    )}
  </div>
)
