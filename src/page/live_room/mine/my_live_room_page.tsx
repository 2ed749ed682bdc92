/*
 * Shows the user's own voice room, either as a form to fill in or as a card with controls to run
 * it. `MyLiveRoomLogic` holds the state shared by both: the room, the form, whether it is being
 * edited and what is under way. The views read from it while drawing and hand taps back to it. The
 * route is passed along because dialogs are shown on it and the form catches the way back through
 * it. Loading and errors are left to `getPageStateView`, whose retry calls `loadInitial`.
 */
import type { ComponentChild } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { longestRoomName } from '../../../logic/live_room/mine/live_room_profile_form'
import { MyLiveRoomLogic } from '../../../logic/live_room/mine/my_live_room_logic'
import { type MyLiveRoomInfo, myLiveRoomReviews } from '../../../model/live_room/mine/my_live_room_info'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { showMyLiveRoomAdminPage } from './my_live_room_admin_page'
import { MyLiveRoomCoverPicker, MyLiveRoomFormRow } from './my_live_room_form'
import css from './my_live_room_page.module.css'
import { MyLiveRoomRoomCard } from './my_live_room_room_card'

export const myLiveRoomPage = definePage({
  create: (route) => new MyLiveRoomLogic(route),
  view: ({ logic, route }) => <MyLiveRoomPage logic={logic} route={route} />,
})

interface Props {
  readonly logic: MyLiveRoomLogic
  readonly route: Route
}

/**
 * The room is managed only if there is one and the form isn't asked for; otherwise the form shows.
 * `inert` keeps the content visible while the logic is locked but takes clicks and focus from it.
 * The submit button lies outside that block, so it needs its own `disabled`.
 */
const MyLiveRoomPage = ({ logic, route }: Props) => (
  <main class={css.page} data-key="my_live_room_page">
    <CommonAppBar title={<span data-key="my_live_room_title">我的语音房</span>} />
    {getPageStateView(
      logic,
      () => (
        <>
          <div class={css.content} inert={logic.isLocked} data-key="my_live_room_scroll_view">
            {logic.room && !logic.showForm ? (
              <Manage logic={logic} route={route} room={logic.room} />
            ) : (
              <Form logic={logic} route={route} />
            )}
          </div>
          {logic.showForm && (
            <div class={css.bottom}>
              <XButton
                variant="primaryGradient"
                width="100%"
                text={logic.submitButtonLabel}
                disabled={logic.isLocked}
                dataKey="my_live_room_submit_button"
                onPressed={() => void logic.submit()}
              />
            </div>
          )}
        </>
      ),
      { errorActionLabel: '重新加载', errorOnPressed: () => void logic.loadInitial() },
    )}
  </main>
)

/**
 * Serves both a first room and changes to an existing one, so `logic.room` may be missing here. A
 * rejected room shows why above the fields.
 */
function Form({ logic, route }: Props) {
  const { isEditing } = logic
  // Back is caught only while an existing room is being edited; a form shown without that leaves
  // the page as usual. What `interceptBack` returns becomes the effect's cleanup, so it runs when
  // editing ends or the form goes away. Without it, the handler would outlive the form.
  useLayoutEffect(() => {
    if (!isEditing) return
    // Going back leads from the form to the room, whose place it has taken.
    return route.interceptBack(() => {
      logic.isEditing = false
      return true
    })
  }, [isEditing, logic, route])
  return (
    <>
      {logic.room?.reviewStatus === 'rejected' && <ReviewMessage room={logic.room} />}
      <h2 class={css.title}>房间封面</h2>
      <MyLiveRoomCoverPicker
        coverUrl={logic.form.coverUrl}
        uploading={logic.form.isUploadingCover}
        onTap={() => void logic.pickAndUploadCover()}
      />
      <MyLiveRoomFormRow
        label="房间名称"
        placeholder="请输入房间名称"
        controller={logic.form.name}
        maxLength={longestRoomName}
      />
      <MyLiveRoomFormRow
        label="背景主题"
        placeholder="请选择"
        value={logic.form.themeName}
        onTap={() => void logic.openThemePicker()}
      />
    </>
  )
}

/**
 * The room card shows whatever the review says, but the controls need an approved room. Any other
 * status puts the review message in their place.
 */
function Manage({ logic, route, room }: Props & { readonly room: MyLiveRoomInfo }) {
  // Picks the label, icon, busy flag and action of the last control together. An active room
  // offers `关播`, waits on `closing` and asks first; any other offers `开播`, waits on `opening` and
  // starts at once.
  const isActive = room.status === 'active'
  const confirmClose = async () => {
    const isConfirmed = await XDialog.showAlert({
      page: route,
      title: '',
      message: '确定要关播当前语音房吗？',
      cancelText: '取消',
      confirmText: '关播',
      cancelKey: 'my_live_room_close_cancel_button',
      confirmKey: 'my_live_room_close_confirm_button',
      showCloseButton: false,
    })
    // The logic is called whatever the answer was and must itself do nothing on `false`. Comparing
    // with `true` turns a dialog that ended without an answer into a plain `false`.
    await logic.closeCurrentRoom(isConfirmed === true)
  }
  return (
    <>
      <MyLiveRoomRoomCard room={room} onTap={() => void logic.enterRoom()} />
      {room.reviewStatus === 'approved' ? (
        <>
          <h2 class={css.title}>房间管理</h2>
          <div class={css.items}>
            <MyLiveRoomManagementItem
              icon="my_live_room_admin_icon.svg"
              label="管理设置"
              onTap={() => void showMyLiveRoomAdminPage(logic)}
            />
            <MyLiveRoomManagementItem
              icon="my_live_room_setting_icon.svg"
              label="房间设置"
              onTap={() => logic.beginEdit()}
            />
            <MyLiveRoomManagementItem
              icon={isActive ? 'my_live_room_close_icon.svg' : 'audio_room_bottom_mic_icon.webp'}
              label={isActive ? '关播' : '开播'}
              busy={logic.isDoing(isActive ? 'closing' : 'opening')}
              onTap={() => void (isActive ? confirmClose() : logic.openCurrentRoom())}
            />
          </div>
        </>
      ) : (
        <ReviewMessage room={room} />
      )}
    </>
  )
}

function ReviewMessage({ room: { reviewStatus, rejectReason } }: { readonly room: MyLiveRoomInfo }) {
  // Only a rejection brings its own reason. For other statuses this is `false`, and for a reason
  // of blanks it is an empty string; both fall through `||` below to the standard message for the
  // status.
  const reason = reviewStatus === 'rejected' && rejectReason.trim()
  return (
    <p class={css.review} data-status={reviewStatus} data-key="my_live_room_review_message">
      {reason || myLiveRoomReviews[reviewStatus].message}
    </p>
  )
}

interface MyLiveRoomManagementItemProps {
  readonly icon: string
  readonly label: string
  /**
   * Puts a spinner in place of the icon and disables the button, so the action can't be started
   * twice from here.
   */
  readonly busy?: boolean
  readonly onTap: () => void
}

/**
 * The label is part of the `data-key`, so the last control changes its key with the room:
 * `my_live_room_manage_开播` becomes `my_live_room_manage_关播` once the room is active.
 */
function MyLiveRoomManagementItem({ icon, label, busy, onTap }: MyLiveRoomManagementItemProps) {
  const sign: ComponentChild = busy ? (
    <Spinner />
  ) : (
    <LoadAssetImage url={`assets/live_room/icons/${icon}`} width={30} height={30} />
  )
  return (
    <button
      type="button"
      class={css.item}
      disabled={busy}
      data-key={`my_live_room_manage_${label}`}
      onClick={() => onTap()}
    >
      <span class={css.circle}>{sign}</span>
      <span class={css.label}>{label}</span>
    </button>
  )
}
