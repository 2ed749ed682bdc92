/*
 * Shows a bottom sheet where a companion sets two things: a switch for taking orders and a pair of
 * radios for being seen online. Both controls read from the companion status inside the profile
 * logic and hand changes back to it, and the sheet keeps no copy of its own. While a field's name
 * is in the submitting set, the control for that field takes no input, whereas the other one is
 * unaffected.
 */
import { useRoute } from '../../../lib_base/routers/route_context'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { HomeProfileLogic } from '../../../logic/home/mine/home_profile_logic'
import { PillSwitch } from '../../common/buttons/pill_switch'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './companion_status_sheet.module.css'

interface CompanionStatusSheetProps {
  /**
   * The caller's own instance, passed down unchanged, so the sheet and whoever opened it read the
   * same status.
   */
  readonly logic: HomeProfileLogic
}

/** Lets a companion say whether they take orders, and whether others see them online. */
export const showHomeProfileCompanionStatusSheet = (logic: HomeProfileLogic) =>
  XDialog.showBottomSheet({ builder: () => <CompanionStatusSheet logic={logic} /> })

/**
 * The two radios differ in status and label alone. Selection compares each with one stored value,
 * so at most one is selected, and neither is when the stored status is something else, such as
 * 'unknown'.
 */
const CompanionStatusSheet = ({ logic }: CompanionStatusSheetProps) => (
  <XBottomDialogSheet
    surfaceKey="profile_companion_status_sheet"
    header={<Header />}
    headerPadding={{ left: 15, top: 24, right: 15 }}
    bodyPadding={{ top: 16 }}
  >
    <div class={css.body}>
      <AcceptOrderCard logic={logic} />
      <p class={css.hint} data-key="profile_accept_order_status_hint">
        开启时将提升你曝光展示的机会
      </p>
      <section class={css.card} data-key="profile_visibility_card">
        <h3>是否隐身</h3>
        <Radios class={css.options} data-key="profile_visibility_option_group">
          <VisibilityOption logic={logic} status="online" label="在线" />
          <VisibilityOption logic={logic} status="hidden" label="隐身" />
        </Radios>
      </section>
      <p class={css.hint} data-key="profile_visibility_status_hint">
        修改在线状态不会影响信息接收
      </p>
    </div>
  </XBottomDialogSheet>
)

/**
 * Takes its route from context, because the sheet's builder hands none down. Without a route the
 * close button does nothing.
 */
function Header() {
  const route = useRoute()
  return (
    <div class={css.header}>
      <h2 data-key="profile_companion_status_sheet_title">设置状态</h2>
      <button
        type="button"
        data-key="profile_companion_status_sheet_close_button"
        aria-label="关闭"
        onClick={() => route?.close()}
      >
        <LoadImage url="assets/home/profile/companion_status_close.png" width={24} height={24} />
      </button>
    </div>
  )
}

function AcceptOrderCard({ logic: { companionStatus } }: CompanionStatusSheetProps) {
  // The update function is taken off its object and called bare, so it has to work without a
  // `this` from the call.
  const { summary, submitting, updateAcceptOrderStatus } = companionStatus
  // Maps the switch to a status: true sends 'available', false sends 'unavailable'. The promise is
  // not awaited here; the switch moves when summary does. Any stored status other than 'available'
  // draws it as off.
  const change = (isOn: boolean) => void updateAcceptOrderStatus(isOn ? 'available' : 'unavailable')
  return (
    <section class={`${css.card} ${css.accepts}`} data-key="profile_accept_order_card">
      <h3>当前是否可接单</h3>
      <PillSwitch
        value={summary.acceptOrderStatus === 'available'}
        onChanged={submitting.has('acceptOrderStatus') ? undefined : change}
        width={76}
        height={30}
        thumbSize={24}
        onLabel="可接单"
        offLabel="不可接"
        label="当前是否可接单"
        dataKey="profile_accept_order_switch"
        labelKey="profile_accept_order_status_text"
      />
    </section>
  )
}

interface VisibilityOptionProps extends CompanionStatusSheetProps {
  /**
   * Compared directly with the stored status and sent as it is on a tap, so the spelling must
   * match the logic's values.
   */
  readonly status: 'online' | 'hidden'
  /**
   * Serves as the visible text and as a piece of the inner data-keys, so rewording it changes
   * those keys too.
   */
  readonly label: string
}

function VisibilityOption({ logic, status, label }: VisibilityOptionProps) {
  const { summary, submitting, updateOnlineVisibility } = logic.companionStatus
  // Inner parts are keyed by label, the radio itself by status: for '在线' the dot is
  // profile_online_visibility_在线_dot, while the radio is profile_online_visibility_online.
  const part = (name: string) => `profile_online_visibility_${label}_${name}`
  return (
    <Radio
      class={css.option}
      isSelected={summary.onlineVisibilityStatus === status}
      data-status={status}
      data-key={`profile_online_visibility_${status}`}
      disabled={submitting.has('onlineVisibilityStatus')}
      onClick={() => void updateOnlineVisibility(status)}
    >
      <span class={css.avatar}>
        <HomeNetworkImage
          url={logic.user.avatar}
          width={50}
          height={50}
          circular
          placeholderStyle="avatar"
          placeholderLabel="头像"
          placeholderForBlank
          dataKey={part('avatar')}
        />
        <i data-key={part('dot')} />
      </span>
      <span class={css.label} data-key={part('button')}>
        {label}
      </span>
    </Radio>
  )
}
