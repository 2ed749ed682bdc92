/*
 * Draws the foot of the gift sheet: hints on top, and below them the balance, the quantity and the
 * send button in a row. The parts share one GiftSheetLogic and keep no state of their own; a tap
 * calls a method of the logic or, for the quantity, assigns to it. Whether the button can be
 * pressed is up to `canSend` alone, while its text changes only when the list is both stale and
 * being refreshed.
 */
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import type { GiftSheetLogic } from '../../../logic/gift/gift_sheet_logic'
import css from './gift_bottom_bar.module.css'

/**
 * Each number serves as the key of its radio, so no number may occur twice. A `logic.quantity`
 * that isn't listed here leaves all radios unselected.
 */
const quantities = [1, 2, 3, 5]

interface GiftBottomBarProps {
  readonly logic: GiftSheetLogic
}

/** What one has, how many it shall be, and the button that sends them. */
export const GiftBottomBar = ({ logic }: GiftBottomBarProps) => (
  <footer class={css.bar} data-key="chat_gift_bottom_bar">
    <Hints logic={logic} />
    <div class={css.row}>
      <Balance logic={logic} />
      <Quantity logic={logic} />
      <XButton
        variant="primaryGradient"
        width={84}
        height={40}
        borderRadius={20}
        textStyle={{ fontSize: 15 }}
        contentPadding={0}
        iconSpacing={6}
        text={logic.isStale && logic.isRefreshing ? '刷新中' : '赠送'}
        disabled={!logic.canSend}
        loading={logic.isSending}
        dataKey="chat_gift_send_button"
        onPressed={() => void logic.send()}
      />
    </div>
  </footer>
)

/**
 * The two hints don't depend on each other, so both can show at once. The first is a button that
 * loads the list again, disabled during a refresh so that more taps can't start a second load from
 * here. A risk whose tip is empty shows nothing.
 */
function Hints({ logic }: GiftBottomBarProps) {
  const { isRefreshing, risk } = logic
  return (
    <>
      {logic.isStale && (
        <button
          type="button"
          class={css.hint}
          data-key="chat_gift_refresh_hint"
          disabled={isRefreshing}
          onClick={() => void logic.load()}
        >
          {isRefreshing ? '正在同步最新礼物...' : '礼物列表待刷新，刷新完成后才可赠送'}
        </button>
      )}
      {risk && risk.tip !== '' && (
        <p class={css.hint} data-risk={risk.action} data-key="chat_gift_risk_hint">
          {risk.tip}
        </p>
      )}
    </>
  )
}

/**
 * A balance that isn't known yet shows as `--`. A balance of 0 is still shown as 0, because `??`
 * replaces only null and undefined.
 */
const Balance = ({ logic }: GiftBottomBarProps) => (
  <div class={css.balance}>
    <p class={css.label}>
      当前钻石
      <button
        type="button"
        class={css.recharge}
        data-key="chat_gift_recharge_button"
        onClick={() => logic.recharge()}
      >
        充值 &gt;
      </button>
    </p>
    <p class={css.amount}>
      <LoadAssetImage url="assets/wallet/diamond_icon.png" width={18} height={18} />
      <span data-key="chat_gift_balance_text">{logic.balanceDiamonds ?? '--'}</span>
    </p>
  </div>
)

const Quantity = ({ logic }: GiftBottomBarProps) => (
  <Radios class={css.quantities} data-key="chat_gift_quantity_selector" aria-label="数量">
    {quantities.map((quantity) => (
      <Radio
        key={quantity}
        class={css.quantity}
        data-key={`chat_gift_quantity_button_${quantity}`}
        isSelected={quantity === logic.quantity}
        onClick={() => {
          // The choice lives in the logic, and `isSelected` above is read back from there.
          logic.quantity = quantity
        }}
      >
        x{quantity}
      </Radio>
    ))}
  </Radios>
)
