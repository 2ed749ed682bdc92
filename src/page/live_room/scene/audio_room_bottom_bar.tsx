/*
 * Draws the row of buttons under a voice room and opens the sheet or starts the action behind
 * each. One check, whether the user may interact with this very room, is made first, and the
 * user's roles, the counts and the taps all depend on it. The roles then decide which buttons
 * appear: a moderator gets the applicants and the management, someone on a seat gets the sound
 * buttons, and the others may get the one for applying.
 */
import type { ComponentChild } from 'preact'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { showLiveRoomGiftSheet } from '../../../manager/gift/gift_sheet'
import { LineIcon } from '../../common/icons/line_icon'
import { showLiveRoomMicApplicantsSheet } from '../applicants/live_room_mic_applicants_sheet'
import { showLiveRoomMessageSheet } from '../composer/live_room_message_sheet'
import { showLiveRoomModeratorSheet } from '../management/moderator_sheet'
import { showLiveRoomMessagePanelSheet } from '../message_panel/live_room_message_panel_sheet'
import type { AudioRoomProps } from './audio_11_seat_room_scene'
import css from './audio_room_bottom_bar.module.css'
import { audioRoomIcons } from './audio_room_icons'

/** What the user can do in the room: write, give, speak. */
export function AudioRoomBottomBar({ viewData, room, route, scale }: AudioRoomProps) {
  const { rights, mic } = room
  const { summary, bottomActions } = viewData
  const { roomId } = summary
  // The pager also draws the rooms beside the current one, and each has its own bar. Without this
  // check the bar of a neighbour would show the roles and counts that belong to the current room.
  const canInteract = room.canUseRoomInteractions(roomId)
  const isModerator = canInteract && rights.isCurrentUserModerator
  const isOnMic = canInteract && rights.isCurrentUserOnMic
  // Someone on a seat keeps this button even when the room doesn't offer it, with the label that
  // `mic` gives. A moderator doesn't get it, on a seat or not.
  const showsApplyMic = !isModerator && (bottomActions.showApplyMic || isOnMic)
  // The text field and the emoji button open the same sheet; the flag only says whether the emoji
  // panel is open at the start.
  const write = (initiallyShowEmojiPanel: boolean) => {
    if (canInteract) void showLiveRoomMessageSheet(route, room.messages, { initiallyShowEmojiPanel })
  }
  // The receivers are read at the tap, so the sheet starts with those of that moment.
  const give = () => {
    if (!canInteract) return
    const { receivers } = room.gifts
    // The host comes first among the receivers. When that is the user, the next one is chosen: nobody gives
    // to themselves.
    const other = receivers.find((seat) => !rights.isSelfSeat(seat))
    // With host A and guest B as receivers, a guest finds A, the first, and passes ''. When A is
    // the user, B is found and B's id is passed. When the user is the only receiver, nobody is
    // found and the id is undefined. An empty list gives '', since both sides are undefined.
    const initialReceiverId = other === receivers[0] ? '' : other?.userId
    void showLiveRoomGiftSheet({ counter: room.gifts, receivers, initialReceiverId }, { page: route })
  }
  // Zero for those who mustn't see a count; `Count` then draws no badge and the label names no
  // number.
  const applicantCount = isModerator ? room.applicants.pending.length : 0
  const unreadCount = canInteract ? room.messagePanel.unreadCount : 0
  const size = 20 * scale
  return (
    <footer class={css.bar} data-key={`live_room_bottom_bar_${roomId}`}>
      <div class={css.input}>
        <button type="button" data-key="live_room_message_input_button" onClick={() => write(false)}>
          {bottomActions.inputHint}
        </button>
        <button
          type="button"
          aria-label="表情"
          data-key={`live_room_emoji_button_${roomId}`}
          onClick={() => write(true)}
        >
          <Picture name="emoji" />
        </button>
      </div>
      <CircleButton name={`gift_button_${roomId}`} label="送礼物" onTap={give}>
        <Picture name="bottom_gift" />
      </CircleButton>
      {showsApplyMic && (
        <button
          type="button"
          class={css.apply}
          data-key={`live_room_apply_mic_button_${roomId}`}
          onClick={() => canInteract && void mic.handleApplyMicTap()}
        >
          <LineIcon path={audioRoomIcons.microphone} size={size} />
          <span data-key={`live_room_apply_mic_label_${roomId}`}>
            {/* `mic` tells of the current room only, but the next one is drawn, too. */}
            {canInteract ? mic.applyMicLabel : bottomActions.applyMicLabel}
          </span>
        </button>
      )}
      {isModerator && (
        <CircleButton
          name={`quick_button_${roomId}`}
          label={applicantsLabel(applicantCount)}
          onTap={() => void showLiveRoomMicApplicantsSheet(route, room)}
        >
          <Picture name="bottom_host" />
          <Count name={`quick_button_badge_${roomId}`} count={applicantCount} />
        </CircleButton>
      )}
      {isOnMic && <SoundButtons room={room} roomId={roomId} size={size} />}
      {isModerator && (
        <CircleButton
          name={`room_management_button_${roomId}`}
          label="房间管理"
          onTap={() => void showLiveRoomModeratorSheet(route, room)}
        >
          <LineIcon path={audioRoomIcons.manage} size={size} />
        </CircleButton>
      )}
      <span class={css.space} />
      <CircleButton
        name={`open_message_panel_button_${roomId}`}
        label={messagesLabel(unreadCount)}
        onTap={canInteract ? () => void showLiveRoomMessagePanelSheet(route, room.messagePanel) : undefined}
      >
        <Picture name="bottom_message" />
        <Count name={`message_panel_badge_${roomId}`} count={unreadCount} />
      </CircleButton>
    </footer>
  )
}

/**
 * The room id is needed only for the data keys, and the size comes already scaled from the bar.
 */
interface SoundButtonsProps extends Pick<AudioRoomProps, 'room'> {
  readonly roomId: string
  readonly size: number
}

/** For who sits on a seat: whether they are heard, and whether they hear the room. */
function SoundButtons({ room: { audio }, roomId, size }: SoundButtonsProps) {
  // The icon shows the present state and the label the next action: when muted, the icon is the
  // crossed-out microphone and the label says "打开麦克风".
  const { isSelfMicrophoneMuted: isMuted, isSpeakerEnabled: isLoud } = audio
  return (
    <>
      <CircleButton
        name={`self_mic_button_${roomId}`}
        label={isMuted ? '打开麦克风' : '关闭麦克风'}
        onTap={() => void audio.toggleSelfMicrophone()}
      >
        <LineIcon path={isMuted ? audioRoomIcons.microphoneOff : audioRoomIcons.microphone} size={size} />
      </CircleButton>
      <CircleButton
        name={`self_speaker_button_${roomId}`}
        label={isLoud ? '关闭外放' : '打开外放'}
        onTap={() => void audio.toggleSpeakerEnabled()}
      >
        <LineIcon path={isLoud ? audioRoomIcons.speaker : audioRoomIcons.speakerOff} size={size} />
      </CircleButton>
    </>
  )
}

/**
 * 99 is shown as it is, 100 becomes "99+", and zero draws nothing at all, not even an empty badge.
 */
const Count = ({ name, count }: { readonly name: string; readonly count: number }) =>
  count > 0 ? (
    <i class={css.count} data-key={`live_room_${name}`}>
      {count > 99 ? '99+' : count}
    </i>
  ) : null

/**
 * An aria-label replaces the content of a button for a screen reader, so the badge inside would go
 * unheard. The count is therefore put into words here, with the same limit of 99 as the badge.
 */
const applicantsLabel = (count: number) => {
  if (count === 0) return '上麦申请管理'
  return count > 99 ? '待审上麦申请 99 人以上' : `待审上麦申请 ${count} 人`
}

/**
 * Follows the same limit as the badge: 5 gives "聊天消息未读 5 条", and from 100 on the label says more
 * than 99.
 */
const messagesLabel = (count: number) => {
  if (count === 0) return '聊天消息'
  return count > 99 ? '聊天消息未读 99 条以上' : `聊天消息未读 ${count} 条`
}

/**
 * `name` is the middle of a file name: "bottom_gift" loads `audio_room_bottom_gift_icon.webp`.
 */
const Picture = ({ name }: { readonly name: string }) => (
  <LoadAssetImage class={css.picture} url={`assets/live_room/icons/audio_room_${name}_icon.webp`} />
)

/**
 * Without `onTap` the button is still drawn and not disabled; a tap just does nothing. Callers put
 * the room id into `name`, which keeps the data keys of neighbouring rooms apart.
 */
interface CircleButtonProps {
  readonly name: string
  readonly label: string
  readonly onTap?: () => void
  readonly children: ComponentChild
}

const CircleButton = ({ name, label, onTap, children }: CircleButtonProps) => (
  <button type="button" class={css.circle} data-key={`live_room_${name}`} aria-label={label} onClick={onTap}>
    {children}
  </button>
)
