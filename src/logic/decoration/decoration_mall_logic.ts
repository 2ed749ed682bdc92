import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { PaidRequests } from '../../lib_base/net/paid_requests'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import type { UserSession } from '../../manager/user/user_session'
import { AvatarFrameSnapshot } from '../../model/decoration/avatar_frame_snapshot'
import { ChatBubbleSnapshot } from '../../model/decoration/chat_bubble_snapshot'
import type {
  DecorationMallActionResult,
  DecorationMallPageData,
} from '../../model/decoration/decoration_mall_page_data'
import { DecorationMallPreviewModel } from '../../model/decoration/decoration_mall_preview'
import {
  type DecorationMallActionType,
  type DecorationMallProduct,
  type DecorationPurchaseOption,
  decorationStatuses,
} from '../../model/decoration/decoration_mall_product'
import { type DecorationMallTabType, decorationMallTabs } from '../../model/decoration/decoration_mall_tabs'
import { nextMicros } from '../../platform/clock/clock'
import { DecorationMallApiService } from '../../service/decoration/decoration_mall_api_service'
import { DecorationMallTab } from './decoration_mall_tab'

/** What the user can do with a product; undefined when that is nothing. */
export function resolvePrimaryAction({
  status,
  canBuy,
}: DecorationMallProduct): DecorationMallActionType | undefined {
  const { action } = decorationStatuses[status]
  return action === 'buy' && !canBuy ? undefined : action
}

interface LoadOptions {
  /** Loads the tab even if it is there, or on its way. */
  readonly forceRefresh?: boolean
  /** What there is to see stays until there is something newer, and for good when that can't be had. */
  readonly isQuiet?: boolean
}

/** What somebody has on after an answer; what is undefined stays as it was. */
interface Outfit extends Pick<DecorationMallActionResult, 'avatarFrame' | 'chatBubble'> {
  readonly balanceDiamonds?: number
}

interface Action {
  readonly type: DecorationMallTabType
  readonly ask: () => Promise<DecorationMallActionResult>
  readonly apply: (result: DecorationMallActionResult) => Outfit
  readonly fallback: string
}

export interface DecorationMallLogicOptions extends BaseLogicOptions {
  readonly users?: UserManager
}

/** Outlives the page: who comes back after a lost answer doesn't pay twice. */
const payments = new PaidRequests(() => `decoration-${nextMicros()}`)

/** The mall of frames, bubbles, banners and mounts, and what the user wears of them. */
export class DecorationMallLogic extends BaseLogic {
  @reactive accessor selectedType: DecorationMallTabType = 'avatarFrame'
  /** Something is being bought, put on or taken off. */
  @reactive accessor actionBusy = false
  @reactive accessor tabs = decorationMallTabs
  /** As the mall said last. */
  @reactive private accessor balance: number | undefined
  readonly #users: UserManager
  readonly #service = new DecorationMallApiService(this.api)
  readonly #tabStates: Readonly<Record<DecorationMallTabType, DecorationMallTab>> = {
    avatarFrame: new DecorationMallTab('avatarFrame', this),
    chatBubble: new DecorationMallTab('chatBubble', this),
    entryBanner: new DecorationMallTab('entryBanner', this),
    mount: new DecorationMallTab('mount', this),
  }

  constructor(options: DecorationMallLogicOptions = {}) {
    super({ viewState: 'idle', ...options })
    this.#users = options.users ?? registry.find(UserManager)
  }

  protected override onInit(): void {
    void this.loadInitial()
  }

  tabStateFor(type: DecorationMallTabType): DecorationMallTab {
    return this.#tabStates[type]
  }

  get selectedProduct(): DecorationMallProduct | undefined {
    return this.tabStateFor(this.selectedType).selectedProduct
  }

  get selectedTabIndex(): number {
    return Math.max(
      0,
      this.tabs.findIndex(({ type }) => type === this.selectedType),
    )
  }

  get balanceDiamonds(): number {
    return this.balance ?? this.#users.user.diamonds
  }

  /** What the stage shows: the selected product on the user, or else what they wear. */
  get previewModel(): DecorationMallPreviewModel {
    const { data, selectedProduct, type } = this.tabStateFor(this.selectedType)
    const preview =
      data?.preview ?? DecorationMallPreviewModel.fromJson({}, [], type).withoutEquippedDecoration(type)
    const { avatar, avatarFrame, avatarFrameSnapshot } = this.#users.user
    const worn = avatarFrameSnapshot ?? AvatarFrameSnapshot.fromDynamic(avatarFrame)
    const model = preview.copyWith({
      sceneType: type,
      avatarUrl: preview.avatarUrl || avatar,
      avatarFrame: preview.avatarFrame.isEmpty ? worn : undefined,
    })
    return selectedProduct ? model.showing(selectedProduct) : model
  }

  // Looking around

  loadInitial = (): Promise<void> => this.loadTab(this.selectedType, { forceRefresh: true })

  /** Never fails: the tab tells. */
  async loadTab(type: DecorationMallTabType, options: LoadOptions = {}): Promise<void> {
    const tab = this.tabStateFor(type)
    if (!options.forceRefresh && (tab.isLoading || tab.isUsable)) return
    const isQuiet = options.isQuiet && tab.isUsable
    const attempt = tab.loads.begin()
    const { session } = this.#users
    tab.isLoading = true
    if (!isQuiet) tab.viewState = 'busy'
    try {
      const page = await this.#service.loadMallPage(type)
      if (attempt.isCurrent) this.#show(tab, page, session)
    } catch (error) {
      if (attempt.isCurrent && !isQuiet) tab.fail(BaseLogic.resolveErrorMessage(error, '装扮商城加载失败'))
    } finally {
      if (attempt.isCurrent) tab.isLoading = false
    }
  }

  async selectTab(type: DecorationMallTabType): Promise<void> {
    this.selectedType = type
    await this.loadTab(type)
  }

  selectProduct(product: DecorationMallProduct): void {
    this.tabStateFor(product.type).select(product)
  }

  /** The new balance comes with the page that is loaded afterwards. */
  openRecharge = async (): Promise<void> => {
    logger.info(`装扮商城跳转充值: balanceDiamonds=${this.balanceDiamonds}`)
    await openPage('/wallet/diamond')
    if (this.isAlive) await this.loadInitial()
  }

  #show(tab: DecorationMallTab, page: DecorationMallPageData, session: UserSession): void {
    this.tabs = page.types
    tab.show(page)
    // The back end may not sell what was selected, such as what the mall begins with: then the first tab shows.
    const { type } = this.tabs[this.selectedTabIndex]!
    if (type !== this.selectedType) void this.selectTab(type)
    const { balanceDiamonds, products } = page
    if (tab.type !== 'chatBubble' || products.length === 0) {
      this.balance = balanceDiamonds ?? this.balance
      return
    }
    const worn = products.find(({ type, status }) => type === 'chatBubble' && status === 'using')
    this.#dress(session, { balanceDiamonds, chatBubble: worn?.chatBubblePreview ?? noBubble })
  }

  // Buying and wearing. Each gives true when it is done.

  async buyProduct(product: DecorationMallProduct, option: DecorationPurchaseOption): Promise<boolean> {
    if (this.actionBusy) return false
    const refusal = this.#refusalOf(product, option)
    if (refusal !== '') {
      logger.info(`装扮商城购买已拦截: itemId=${product.itemId} reason=${refusal}`)
      AppToast.show(refusal)
      return false
    }
    const { itemId, type } = product
    const { optionId } = option
    return this.#act({
      type,
      ask: () =>
        payments.send(this.#users.userId, [type, itemId, optionId], (clientRequestId) =>
          this.#service.purchase({ type, itemId, optionId, clientRequestId }),
        ),
      apply: (result) => {
        const { balanceDiamonds, isUsing, product: bought = product } = result
        const tab = this.tabStateFor(type)
        if (isUsing) tab.putOn(bought, this.clock.now())
        else tab.own(bought, this.clock.now())
        AppToast.show(isUsing ? '购买成功，已自动穿戴' : '购买成功')
        return { balanceDiamonds, ...(isUsing && wornWith(product, result)) }
      },
      fallback: '购买失败，请稍后重试',
    })
  }

  equipProduct(product: DecorationMallProduct): Promise<boolean> {
    return this.#act({
      type: product.type,
      ask: () => this.#service.equip(product),
      apply: (result) => {
        this.tabStateFor(product.type).putOn(result.product ?? product)
        AppToast.show('穿戴成功')
        return { balanceDiamonds: result.balanceDiamonds || undefined, ...wornWith(product, result) }
      },
      fallback: '穿戴失败，请稍后重试',
    })
  }

  unequipCurrent(product: DecorationMallProduct): Promise<boolean> {
    return this.#act({
      type: product.type,
      ask: () => this.#service.unequip(product.type),
      apply: (result) => {
        this.tabStateFor(product.type).takeOff(product)
        AppToast.show('已取消穿戴')
        return { ...result, balanceDiamonds: result.balanceDiamonds || undefined }
      },
      fallback: '取消穿戴失败，请稍后重试',
    })
  }

  #refusalOf(product: DecorationMallProduct, { priceDiamonds }: DecorationPurchaseOption): string {
    if (!product.purchaseEligible) return product.purchaseDisabledReason || '暂未获得该装扮购买资格'
    return this.balanceDiamonds < priceDiamonds ? '钻石余额不足，请先充值' : ''
  }

  /** One at a time. Once the back end has done it, nothing that follows makes a failure of it. */
  async #act({ type, ask, apply, fallback }: Action): Promise<boolean> {
    if (this.actionBusy) return false
    this.actionBusy = true
    const { session } = this.#users
    try {
      const result = await ask()
      if (!session.isCurrent) return false
      this.#dress(session, apply(result))
      // An answer that is still on its way to a tab may be from before this.
      for (const tab of Object.values(this.#tabStates)) {
        if (tab.isLoading) this.#lookAgain(tab.type)
      }
      return true
    } catch (error) {
      this.toastError(error, fallback)
      // The product may have run out or been bought elsewhere, or only the answer was lost.
      this.#lookAgain(type)
      return false
    } finally {
      this.actionBusy = false
    }
  }

  #lookAgain(type: DecorationMallTabType): void {
    if (this.isAlive) void this.loadTab(type, { forceRefresh: true, isQuiet: true })
  }

  /** From here on every framed avatar and every bubble of the user is another. */
  #dress(session: UserSession, { avatarFrame, balanceDiamonds, chatBubble }: Outfit): void {
    this.balance = balanceDiamonds ?? this.balance
    session
      .change({
        diamonds: balanceDiamonds,
        avatarFrame: avatarFrame?.displayImageUrl,
        avatarFrameSnapshot: avatarFrame,
        clearAvatarFrameSnapshot: avatarFrame?.isEmpty,
        chatBubbleSnapshot: chatBubble,
        clearChatBubbleSnapshot: chatBubble?.isEmpty,
      })
      .catch((error) => logger.warning(`装扮商城用户信息保存失败: error=${error}`))
  }
}

const noBubble = ChatBubbleSnapshot.fromJson({})

/** What the user wears once this product is on. The answer knows best; the product will do. */
const wornWith = (product: DecorationMallProduct, result: DecorationMallActionResult): Outfit => ({
  avatarFrame:
    product.type === 'avatarFrame' ? (result.avatarFrame ?? product.avatarFramePreview) : undefined,
  chatBubble: product.type === 'chatBubble' ? (result.chatBubble ?? product.chatBubblePreview) : undefined,
})
