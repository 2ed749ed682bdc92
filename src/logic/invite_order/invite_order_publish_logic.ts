/*
 * Holds the draft of an invite order, has it priced by the back end and sends it. The form config
 * is loaded first and fills the draft from the route's ids; from then on each choice swaps the
 * whole draft, which drops the price and the coupon that went with the old one. Pricing and
 * sending build their request from that same draft, so an incomplete one fails before either has
 * asked the back end. Price answers that come too late are told apart by attempts.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import type { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { share } from '../../lib_base/controller/shared'
import { logger } from '../../lib_base/log/x_log'
import { PaidRequests } from '../../lib_base/net/paid_requests'
import { openPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { Attempts } from '../../lib_base/util/attempts'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import {
  type InviteGenderRequirement,
  inviteOrderStatuses,
} from '../../model/invite_order/invite_order_models'
import {
  InviteOrderCreateResp,
  type InviteOrderFormConfigResp,
  type InviteOrderLevelOneOption,
  type InviteOrderLevelTwoOption,
  type InviteOrderPreviewReq,
  type InviteOrderPreviewResp,
  type InviteOrderSkillOption,
  type InvitePriceOption,
  InvitePublishRuleConfig,
} from '../../model/invite_order/invite_order_publish_models'
import {
  InviteOrderConfirmRouteArgs,
  type InviteOrderRouteArgs,
} from '../../model/invite_order/invite_order_route_args'
import { nextMicros } from '../../platform/clock/clock'
import type { Preferences } from '../../platform/preferences/preferences'
import { AppInviteOrderApiService } from '../../service/invite_order/app_invite_order_api_service'
import { UnansweredOrders } from '../../service/order/unanswered_orders'
import {
  completeSelection,
  defaultPriceOf,
  type InviteOrderSelection,
  restoreSelection,
  snapshotOf,
} from './invite_order_selection'

interface InviteOrderDraft extends InviteOrderSelection {
  /** The back end's usual one until the publisher picks one. */
  readonly gender?: InviteGenderRequirement
  readonly quantity: number
  readonly remark: string
}

const emptyDraft: InviteOrderDraft = { quantity: 1, remark: '' }
/**
 * In force until the form config is there: parsed from an empty object, so the model's own
 * fallbacks apply.
 */
const usualRules = InvitePublishRuleConfig.fromJson({})

/** Outlives the page: who comes back after a lost answer doesn't pay twice. */
const payments = new PaidRequests(([skillId]) => `invite_${skillId}_${nextMicros()}`)

export interface InviteOrderPublishLogicOptions extends BaseLogicOptions {
  readonly users?: Pick<UserManager, 'user'>
  readonly preferences?: Preferences
  readonly payments?: PaidRequests
}

/**
 * What somebody is looking for, what that would cost, and the order itself. The pages that confirm it and choose its
 * coupon work on the same one.
 */
export class InviteOrderPublishLogic extends BaseLogic {
  @reactive accessor formConfig: InviteOrderFormConfigResp | undefined
  /**
   * Replaced as a whole and not changed in place; apart from loading, that happens in #redraft.
   */
  @reactive accessor draft = emptyDraft
  /** The newest price, as long as it is that of the draft. */
  @reactive accessor confirmPreview: InviteOrderPreviewResp | undefined
  /**
   * Undefined stands for no coupon; blank ids are turned into it before they get here.
   */
  @reactive accessor selectedCouponId: string | undefined
  @reactive accessor submitting = false
  /**
   * A count and not a flag, as requests can overlap: when one of two ends, 1 is left and
   * previewLoading stays true.
   */
  @reactive private accessor pendingPreviewCount = 0
  readonly #args: InviteOrderRouteArgs
  readonly #route: Pick<Route, 'id' | 'isOnTop'>
  readonly #users: Pick<UserManager, 'user'>
  readonly #orders = new AppInviteOrderApiService(this.api)
  readonly #unanswered: UnansweredOrders
  readonly #previews = new Attempts(this)
  /**
   * Kept apart from the previews, as it answers another question: whether a failed choice may
   * still put the old coupon back.
   */
  readonly #couponChoices = new Attempts(this)

  constructor(
    args: InviteOrderRouteArgs,
    route: Pick<Route, 'id' | 'isOnTop'>,
    options: InviteOrderPublishLogicOptions = {},
  ) {
    super(options)
    this.#args = args
    this.#route = route
    this.#users = options.users ?? registry.find(UserManager)
    // The fields picked here have to match, in kind and order, the list that submit passes to
    // send.
    this.#unanswered = new UnansweredOrders(
      'invite',
      ({ skillId, inviteLevelTwoId, quantity, remark }) => [skillId, inviteLevelTwoId, quantity, remark],
      {
        api: this.api,
        clock: this.clock,
        payments: options.payments ?? payments,
        preferences: options.preferences,
      },
    )
  }

  static tagOf = ({ id }: Pick<Route, 'id'>): string => String(id)

  /** The controller of the publish page below, which stays for as long as the holder lives. */
  static borrow(holder: Lifetime, tag: string): InviteOrderPublishLogic | undefined {
    // Without a registered publisher the caller gets undefined; none is created on the way.
    const publisher = registry.tryFind(InviteOrderPublishLogic, tag)
    return publisher && share(holder, InviteOrderPublishLogic, () => publisher, tag)
  }

  protected override onInit(): void {
    void this.loadFormConfig()
  }

  /**
   * Config and draft are set only once the answer is there, so a failed load leaves both as they
   * were. A successful one starts the draft afresh, without the earlier quantity, remark and
   * gender.
   */
  loadFormConfig = async (): Promise<void> => {
    this.setBusy()
    try {
      const config = await this.#fetchFormConfig()
      this.formConfig = config
      this.draft = { ...emptyDraft, ...restoreSelection(config.skills, this.#args) }
      this.setIdle()
    } catch (error) {
      this.setFailed(error, '加载发约单配置失败')
    }
  }

  /**
   * Asks for the route's skill alone first. When that yields no skills, a second request without
   * the id fetches the full config, so that the publisher still has something to choose from.
   */
  async #fetchFormConfig(): Promise<InviteOrderFormConfigResp> {
    const skillId = this.#args.initialSkillId
    const config = await this.#orders.fetchFormConfig({ skillId })
    if (!skillId || config.skills.length > 0) return config
    logger.warning(`发约单配置定向技能无结果，回退全量配置: skillId=${skillId}`)
    return this.#orders.fetchFormConfig()
  }

  // What the pages show

  get avatarUrl(): string {
    return this.#users.user.avatar.trim()
  }

  get ruleConfig(): InvitePublishRuleConfig {
    return this.formConfig?.ruleConfig ?? usualRules
  }

  get previewLoading(): boolean {
    return this.pendingPreviewCount > 0
  }

  /**
   * The publisher's pick wins over the config's default, and 'unlimited' holds while neither is
   * known.
   */
  get genderRequirement(): InviteGenderRequirement {
    return this.draft.gender ?? this.formConfig?.defaultGenderRequirement ?? 'unlimited'
  }

  /**
   * Missing names are left out along with their separator: a skill without levels shows as its
   * name alone.
   */
  get skillSelectionSummary(): string {
    const { skill, levelOne, levelTwo } = this.draft
    const names = [skill?.displayName, levelOne?.levelOneName, levelTwo?.levelTwoName]
    return names.filter(Boolean).join(' / ')
  }

  // The publisher's choices

  selectHierarchy(
    skill: InviteOrderSkillOption,
    levelOne: InviteOrderLevelOneOption,
    levelTwo: InviteOrderLevelTwoOption,
  ): void {
    // A price option belongs to its level two, so the old one can't stay. It becomes undefined if
    // the new level two has none, and completeSelection then asks for it.
    this.#redraft({ ...this.draft, skill, levelOne, levelTwo, priceOption: defaultPriceOf(levelTwo) })
  }

  selectPriceOption = (priceOption: InvitePriceOption): void => this.#redraft({ ...this.draft, priceOption })

  selectGenderRequirement = (gender: InviteGenderRequirement): void =>
    this.#redraft({ ...this.draft, gender })

  /**
   * Refused numbers leave draft, price and coupon alone. With a maximum of 10, 10 is taken and 11
   * only brings the toast.
   */
  changeQuantity(quantity: number): void {
    if (quantity > this.ruleConfig.maxQuantity) AppToast.show('已达到最大下单数量')
    else if (quantity < 1) AppToast.show('下单数量不能小于1')
    else this.#redraft({ ...this.draft, quantity })
  }

  updateRemark(remark: string): void {
    const { maxRemarkLength } = this.ruleConfig
    // Length counts UTF-16 units, so many an emoji takes up two.
    if (remark.length > maxRemarkLength) AppToast.show(`备注最多${maxRemarkLength}字`)
    else this.#redraft({ ...this.draft, remark })
  }

  clearDraftAfterPublish = (): void => this.#redraft(emptyDraft)

  /** Price and coupon were those of the draft before. */
  #redraft(draft: InviteOrderDraft): void {
    // Has to happen along with the change: an answer still under way would otherwise put the old
    // draft's price on the new one, or a failed coupon choice would bring back the old coupon.
    this.#previews.cancel()
    this.#couponChoices.cancel()
    this.confirmPreview = undefined
    this.selectedCouponId = undefined
    this.draft = draft
  }

  // The price

  /** Asks what the draft costs. Fails with what is still to be chosen, too. */
  async preview(): Promise<InviteOrderPreviewResp> {
    // Throws for an incomplete draft before the count goes up, so nothing has to be taken back.
    const wish = this.#wish()
    const attempt = this.#previews.begin()
    this.pendingPreviewCount++
    try {
      const preview = await this.#orders.preview(wish)
      // An outdated answer still goes to its caller but isn't shown; goOn notices by comparing the
      // two.
      if (attempt.isCurrent) this.confirmPreview = preview
      return preview
    } finally {
      this.pendingPreviewCount--
    }
  }

  /** Uses another coupon, or none, and asks for the price anew. When that fails, all is as before. */
  async chooseConfirmCoupon(couponId = ''): Promise<void> {
    // Remembered before anything changes, for the way back in the catch below.
    const { confirmPreview, selectedCouponId } = this
    const chosen = couponId.trim() || undefined
    if (chosen === selectedCouponId) return
    // Set before the request, because #wish reads the coupon from here.
    this.selectedCouponId = chosen
    const choice = this.#couponChoices.begin()
    try {
      await this.preview()
    } catch (error) {
      // A newer choice or another draft has taken over, and restoring would overwrite its state.
      if (!choice.isCurrent) return
      this.confirmPreview = confirmPreview
      this.selectedCouponId = selectedCouponId
      this.toastError(error, chosen ? '选择优惠券失败' : '切换为不使用优惠券失败')
    }
  }

  // Publishing

  /** Leads to the page on which the publisher sees the price and confirms. */
  async goOn(): Promise<void> {
    // What completeSelection throws ends up in the catch as well, so a missing choice is told by a
    // toast.
    try {
      const preview = await this.preview()
      // Whoever has gone elsewhere or changed something meanwhile isn't done yet.
      if (preview !== this.confirmPreview || !this.#route.isOnTop) return
      const { ruleConfig, formConfig } = this
      await openPage(
        '/invite-order/confirm',
        new InviteOrderConfirmRouteArgs({
          preview,
          selection: snapshotOf(this.draft),
          genderRequirement: this.genderRequirement,
          ruleConfig,
          remainingDiamonds: formConfig?.remainingDiamonds ?? 0,
          publishTag: InviteOrderPublishLogic.tagOf(this.#route),
        }),
      )
    } catch (error) {
      if (this.isAlive) this.toastError(error, '发起约单失败，请稍后重试')
    }
  }

  /**
   * Failures go on to the caller, and no success toast is shown then; submitting is reset either
   * way.
   */
  async submit(isWanted = () => this.isAlive): Promise<InviteOrderCreateResp> {
    // Taken once at the start, so that changes to the draft meanwhile don't reach the request that
    // create sends.
    const wish = this.#wish()
    // The coupon is split off because paidAs describes the order without it; send gets it
    // separately.
    const { useCoupon, selectedCouponId: coupon, ...what } = wish
    const { userId } = this.#users.user
    const create = (clientRequestId: string) => this.#orders.create({ ...wish, clientRequestId })
    const hasEnded = ({ status }: InviteOrderCreateResp) => inviteOrderStatuses[status].phase === 'closed'
    let news = '约单发布成功，请等待陪玩师抢单'
    this.submitting = true
    try {
      const order = await this.#unanswered.send(
        userId,
        [wish.skillId, wish.levelTwoId, wish.quantity, wish.remark?.trim()],
        create,
        ({ id, orderStatus, sourceInviteOrderId, expireAt }, isEarlier) => {
          if (isEarlier) news = '上次的约单已发布成功，这次没有重复发布'
          // Until a companion is chosen the row is the wish itself, and may name no other.
          const orderId = sourceInviteOrderId || (orderStatus === 'published' ? id : '')
          // Gives a found row the shape of a fresh answer. A published row '7' without a source
          // yields '7', one with source '3' yields '3', and one in another status without a source
          // yields an empty id.
          return InviteOrderCreateResp.fromJson({ orderId, expireAt })
        },
        { paidAs: Object.values(what), coupon, hasEnded, isWanted },
      )
      AppToast.show(news)
      return order
    } finally {
      this.submitting = false
    }
  }

  /**
   * Shared by preview and submit, so what is priced is what is ordered. The order of the
   * properties matters: submit passes their values on by position, skillId first.
   */
  #wish(): InviteOrderPreviewReq {
    const { skill, levelOne, levelTwo, priceOption } = completeSelection(this.draft)
    const { quantity, remark } = this.draft
    return {
      skillId: skill.skillId,
      levelOneId: levelOne.levelOneId,
      levelTwoId: levelTwo.levelTwoId,
      priceOptionId: priceOption.id,
      quantity,
      genderRequirement: this.genderRequirement,
      useCoupon: this.selectedCouponId !== undefined,
      remark,
      selectedCouponId: this.selectedCouponId,
    }
  }
}
