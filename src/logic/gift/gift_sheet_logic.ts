/*
 * Holds the state of a gift sheet and takes a gift from choice to sending. The gifts start from
 * the counter's cache and load replaces them; the risk is worked out anew from gift, quantity and
 * receivers whenever it is read. Sending depends on that risk: a block ends in a toast, a confirm
 * asks first, and success closes the route. If the back end says that a gift is gone, the list
 * counts as stale until a load succeeds.
 */
import { AppConfigManager } from '../../config/app_config_manager'
import { GiftRewardLimitConfig } from '../../config/gift_reward_limit_config'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { openPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { Attempts } from '../../lib_base/util/attempts'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { GiftCounter, GiftSheetArgs } from '../../manager/gift/gift_sheet'
import type { ChatGiftItem } from '../../model/gift/chat_gift_models'
import { ChatGiftRiskDecision } from './chat_gift_risk_decision'
import { GiftReceiverChoice } from './gift_receiver_choice'

/** The sheet on which the user chooses a gift and sends it. It closes once that is done. */
export class GiftSheetLogic extends BaseLogic {
  @reactive accessor gifts: readonly ChatGiftItem[]
  @reactive accessor selected: ChatGiftItem | undefined
  @reactive accessor quantity = 1
  @reactive accessor isSending = false
  @reactive accessor isRefreshing = false
  /** The back end no longer has a gift that stands here: nothing is sent until the list is new. */
  @reactive accessor isStale = false
  /** Only in a voice room. */
  readonly receivers: GiftReceiverChoice | undefined
  readonly #counter: GiftCounter
  readonly #route: Route
  readonly #loads = new Attempts(this)
  readonly #sends = new SingleFlight<void>()

  constructor(route: Route) {
    super()
    const { counter, receivers, initialReceiverId } = route.args as GiftSheetArgs
    this.#route = route
    this.#counter = counter
    this.receivers = receivers && new GiftReceiverChoice(receivers, initialReceiverId)
    this.gifts = counter.cachedGifts
    // Undefined with an empty cache, which keeps canSend false until a load brings gifts.
    this.selected = this.gifts[0]
  }

  protected override onInit(): void {
    // Must come before load, which sets the sheet busy only when there are no gifts and so leaves
    // this state alone.
    if (this.gifts.length > 0) this.setIdle()
    void this.load()
  }

  get balanceDiamonds(): number | undefined {
    return this.#counter.balanceDiamonds
  }

  get canSend(): boolean {
    return this.selected !== undefined && !this.isStale && this.risk?.action !== 'block'
  }

  get risk(): ChatGiftRiskDecision | undefined {
    const { quantity, receivers, selected } = this
    // A missing config doesn't lift the check: the limits are then what fromJson makes of an empty
    // object. Without a receiver choice, one receiver is counted.
    const config = AppConfigManager.instance.cachedConfig?.giftRewardLimitConfig
    return (
      selected &&
      ChatGiftRiskDecision.resolve(
        receivers?.selectedIds.length ?? 1,
        selected,
        config ?? GiftRewardLimitConfig.fromJson({}),
        quantity,
      )
    )
  }

  /** Loads the gifts anew: in the background while some are shown, else with the sheet waiting. */
  readonly load = async (): Promise<void> => {
    const load = this.#loads.begin()
    // Taken before the wait, as it decides both whether the sheet waits and whether a failure
    // replaces what is shown.
    const hasGifts = this.gifts.length > 0
    if (!hasGifts) this.setBusy()
    this.isRefreshing = true
    try {
      const gifts = await this.#counter.refreshGifts()
      // An attempt that is no longer current writes nothing, neither gifts nor an error nor
      // isRefreshing, so a late answer can't undo newer state.
      if (!load.isCurrent) return
      this.gifts = gifts
      // Read after the wait, so a choice made meanwhile counts. Loaded gifts are new objects,
      // hence the match by id; if the id is gone the first gift is taken, or undefined from an
      // empty list.
      this.selected = gifts.find(({ id }) => id === this.selected?.id) ?? gifts[0]
      this.isStale = false
      this.setViewState(gifts.length > 0 ? 'idle' : 'empty')
    } catch (error) {
      if (load.isCurrent && !hasGifts) this.setFailed(error, '加载礼物失败')
    } finally {
      if (load.isCurrent) this.isRefreshing = false
    }
  }

  /** A second tap changes nothing, from the first moment on. */
  readonly send = (): Promise<void> => this.#sends.run(() => this.#send())

  async #send(): Promise<void> {
    const { quantity, receivers, risk, selected } = this
    // The toasts only give the reason; the return below does the stopping. With no gift selected
    // and a list that isn't stale, it ends without a word.
    if (this.isStale) AppToast.show('礼物列表刷新后才可发送')
    else if (risk?.action === 'block') AppToast.show(risk.tip)
    if (!selected || !risk || !this.canSend) return
    // isSending is still false while the dialog is open. Until then it is the single flight in
    // send that keeps a second tap from asking again.
    if (risk.action === 'confirm' && !(await this.#confirm(risk))) return
    const chosen = { userIds: receivers?.selectedIds ?? [], isEveryone: receivers?.isEveryone ?? false }
    this.isSending = true
    try {
      const { success, riskTip } = await this.#counter.sendGift(selected, quantity, chosen)
      // A refusal in the answer takes the same way as a thrown error, so #tell also checks its tip
      // for a gift that is gone or too few diamonds.
      if (!success) throw new Error(riskTip.trim())
      if (!this.isAlive) return
      AppToast.show(riskTip.trim() || '已送出')
      this.#route.close()
    } catch (error) {
      if (this.isAlive) this.#tell(error)
    } finally {
      this.isSending = false
    }
  }

  async #confirm({ confirmMessage: message }: ChatGiftRiskDecision): Promise<boolean> {
    const isWanted = await XDialog.showAlert({
      title: '确认送出高额礼物',
      message,
      confirmText: '继续赠送',
      cancelText: '取消',
      showCloseButton: false,
      page: this.#route.page,
    })
    // The dialog can end without a value, and the sheet can close while it asks. Neither may lead
    // to sending.
    return isWanted === true && this.isAlive
  }

  #tell(error: unknown): void {
    const text = errorToastText(error, '送礼失败，请稍后重试')
    if (text === undefined) return
    if (/礼物不存在|礼物已更新/.test(text)) {
      // Stops further sends until the load started here has brought a list. If that load fails the
      // mark stays, and another load is needed.
      this.isStale = true
      void this.load()
      AppToast.show('礼物已更新，请重新选择')
    } else AppToast.show(/(余额|钻石)不足/.test(text) ? '余额不足，请充值' : text)
  }

  readonly recharge = (): void => {
    this.#route.close()
    void openPage('/wallet/diamond')
  }
}
