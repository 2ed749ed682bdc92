import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { messageBar } from '../../lib_base/widgets/basic/message_bar'
import type { ChatGiftItem, SendChatGiftResp } from '../../model/gift/chat_gift_models'
import { UserManager } from '../user/user_manager'
import type { UserSession } from '../user/user_session'
import { GiftCatalogManager } from './gift_catalog_manager'
import type { ChosenReceivers, GiftCounter } from './gift_sheet'

export interface SceneGiftsOptions {
  readonly users?: UserManager
  readonly catalogue?: Pick<GiftCatalogManager, 'getCachedGifts' | 'refresh'>
}

/** The gifts of one scene, and what the user has for them. */
export abstract class SceneGifts implements GiftCounter {
  constructor(
    private readonly scene: string,
    private readonly sceneOptions: SceneGiftsOptions,
  ) {}

  protected get users(): UserManager {
    return this.sceneOptions.users ?? registry.find(UserManager)
  }
  get #catalogue() {
    return this.sceneOptions.catalogue ?? GiftCatalogManager.instance
  }

  get cachedGifts(): readonly ChatGiftItem[] {
    return this.#catalogue.getCachedGifts(this.scene)
  }

  get balanceDiamonds(): number | undefined {
    const { isLogin, user } = this.users
    return isLogin ? user.diamonds : undefined
  }

  refreshGifts = (): Promise<readonly ChatGiftItem[]> => {
    // Orders and refunds change the balance, too.
    void this.users.refreshCurrentUserFromServer()
    return this.#catalogue.refresh(this.scene)
  }

  abstract sendGift(gift: ChatGiftItem, quantity: number, chosen: ChosenReceivers): Promise<SendChatGiftResp>
}

/** What is left after a gift. When the answer doesn't tell, the back end is asked; a failure undoes no gift. */
export function keepBalance(users: UserManager, session: UserSession, diamonds: number | undefined): void {
  if (diamonds === undefined) void users.refreshCurrentUserFromServer()
  else session.change({ diamonds }).catch((error) => logger.warning(`送礼后余额保存失败: error=${error}`))
}

/** A gift has arrived whose giver has read that it failed: unless they learn of it, they give it once more. */
export function tellOfLostGift(users: Pick<UserManager, 'refreshCurrentUserFromServer'>): void {
  const news = '刚才的礼物已送出'
  // Next to another message, such as the failure, this one wouldn't show; nor right after the same one was closed.
  if (messageBar.shown?.message !== news) messageBar.closeAll()
  AppToast.show(news)
  void users.refreshCurrentUserFromServer()
}
