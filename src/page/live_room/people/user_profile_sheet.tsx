/*
 * Shows a person's profile in a bottom sheet and returns the one thing the user wants to do with
 * them. The sheet itself carries nothing out: each button closes it with an action name, and the
 * caller acts on that. Which buttons appear depends on whether the person is the user, whether
 * they are on a seat, and whether the caller allows managing.
 */
import type { Route } from '../../../lib_base/routers/route'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import { LineIcon } from '../../common/icons/line_icon'
import { LiveRoomGenderBadge } from '../pieces/live_room_gender_badge'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import css from './user_profile_sheet.module.css'

/**
 * The action type is taken from these keys, so adding a label adds an action that callers have to
 * handle.
 */
const labels = {
  openProfile: '查看Ta主页',
  followUser: '关注Ta',
  messageUser: '发消息',
  sendGift: '送礼物',
  reportUser: '举报',
  openManageActions: '操作',
} as const
export type LiveRoomUserProfileAction = keyof typeof labels

/**
 * Only the actions drawn as picture buttons are listed; `openProfile` and `reportUser` are text
 * buttons above the name. A new picture button needs an entry here and in `labels`, a style class
 * named after the action, and an image whose name contains `picture`.
 */
const cards = {
  followUser: { key: 'live_room_occupied_seat_action_follow_button', picture: 'follow' },
  messageUser: { key: 'live_room_occupied_seat_action_message_button', picture: 'message' },
  sendGift: { key: 'live_room_occupied_seat_action_gift_button', picture: 'gift' },
  openManageActions: { key: 'live_room_user_profile_action_manage_button', picture: 'manage' },
} as const

interface UserProfileOptions {
  /** Offers what moderators can do; on one's own card, to get up. */
  readonly showManageAction: boolean
}

/** Shows who somebody in the room is, and asks what the user wants of them. */
export const showLiveRoomUserProfileSheet = (
  page: Route,
  person: LiveRoomUserProfileTarget,
  options: UserProfileOptions,
): Promise<LiveRoomUserProfileAction | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '用户资料',
    // Closing the sheet with the action is what settles the promise. A sheet closed without a
    // choice gives `undefined`.
    builder: (sheet) => <UserProfileSheet {...options} person={person} onChoose={(it) => sheet.close(it)} />,
  })

interface UserProfileSheetProps extends UserProfileOptions {
  readonly person: LiveRoomUserProfileTarget
  readonly onChoose: (action: LiveRoomUserProfileAction) => void
}

function UserProfileSheet({ person, showManageAction, onChoose }: UserProfileSheetProps) {
  const { isSelf, isOnMic, displayName } = person
  const userId = person.userId.trim()
  // Each entry is either an action or `false`, in the order of the buttons. Gifts are offered only
  // for somebody else who is on a seat. `as const` keeps the exact names, which the lookups in
  // `cards`, `labels` and `css` need to type-check.
  const offered = [
    !isSelf && 'followUser',
    !isSelf && 'messageUser',
    !isSelf && isOnMic && 'sendGift',
    showManageAction && 'openManageActions',
  ] as const
  // With managing allowed, somebody else on a seat gets four actions, and `--rows` below becomes
  // ceil(4 / 3) = 2. Off the seats it is three actions and one row. One's own card without
  // managing has none, and `Math.max` still keeps one row.
  const actions = offered.filter((action) => action !== false)
  return (
    <XBottomDialogSheet
      surfaceKey="live_room_occupied_seat_action_sheet"
      showDragHandle={false}
      above={
        <span class={css.avatar}>
          <LiveRoomAvatar
            size={100}
            avatar={person.avatarAsset}
            avatarFrameUrl={person.avatarFrameUrl}
            avatarFrame={person.avatarFrameSnapshot}
            name={displayName}
            scene="profileSheetHero"
          />
        </span>
      }
    >
      <div class={css.card} style={{ '--rows': Math.max(1, Math.ceil(actions.length / 3)) }}>
        <div class={css.pills}>
          {!isSelf && (
            <button
              type="button"
              data-key="live_room_occupied_seat_action_report_button"
              onClick={() => onChoose('reportUser')}
            >
              {labels.reportUser}
            </button>
          )}
          <button
            type="button"
            class={css.space}
            data-key="live_room_occupied_seat_action_profile_button"
            onClick={() => onChoose('openProfile')}
          >
            {labels.openProfile}
          </button>
        </div>
        <h2 class={css.name}>
          <span>{displayName}</span>
          <LiveRoomGenderBadge gender={person.gender} isIcon />
        </h2>
        <div class={css.meta}>
          <span class={css.gifts}>礼物值 {person.displayHeatText}</span>
          {userId !== '' && (
            <>
              <i />
              <span class={css.id}>ID：{userId}</span>
              <LineIcon path={copyPath} size={12} />
            </>
          )}
        </div>
        <p class={css.about}>{aboutText(person)}</p>
        <div class={css.actions}>
          {actions.map((action) => (
            <button
              key={action}
              type="button"
              class={css[action]}
              data-key={cards[action].key}
              onClick={() => onChoose(action)}
            >
              <LoadAssetImage
                url={`assets/live_room/icons/profile_action_${cards[action].picture}_figma.webp`}
              />
              {labels[action]}
            </button>
          ))}
        </div>
      </div>
    </XBottomDialogSheet>
  )
}

/**
 * May stand below the component because it is read only when the sheet is drawn, after the whole
 * module has run.
 */
const copyPath = 'M9 9h10.5v10.5H9zM15 9V4.5H4.5V15H9'

/**
 * Gives three lines for somebody on a seat and two for anybody else. The lines are parted by `\n`,
 * so the paragraph's style has to preserve line breaks for them to show.
 */
function aboutText(person: LiveRoomUserProfileTarget): string {
  const role = `身份：${person.displayRoleLabel}`
  // Both the index and the status must be known to describe a seat. Comparing with `undefined`
  // matters because index 0 is a seat too, and a plain truth test would miss it. Without a seat
  // the id is shown instead, or `--` if it is blank.
  if (person.seatIndex === undefined || person.seatStatus === undefined) {
    return `${role}\nID：${person.userId.trim() || '--'}`
  }
  return `${person.seatLabel} · ${person.statusText}\n${role}\n礼物值：${person.displayHeatText}`
}
