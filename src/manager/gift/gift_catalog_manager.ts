import { logger } from '../../lib_base/log/x_log'
import { localDateTimeText } from '../../lib_base/util/date_time'
import { parseJson } from '../../lib_base/util/json'
import { asMap } from '../../lib_base/util/record_reader'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { type ChatGiftItem, ChatGiftScene, readGifts } from '../../model/gift/chat_gift_models'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { AppChatGiftApiService } from '../../service/gift/chat_gift_api_service'

type Gifts = readonly ChatGiftItem[]

interface GiftCatalogOptions {
  readonly api?: Pick<AppChatGiftApiService, 'fetchGiftList'>
  readonly preferences?: Preferences
  readonly clock?: Pick<Clock, 'now'>
}

const keyOf = (scene: string) => `veltrano_gift_catalog_${scene.toLowerCase()}_v2`

/** The gifts of each scene, as they were last seen; kept on the device, so that a gift sheet never opens empty. */
export class GiftCatalogManager {
  static #instance: GiftCatalogManager | undefined
  static get instance(): GiftCatalogManager {
    GiftCatalogManager.#instance ??= new GiftCatalogManager()
    return GiftCatalogManager.#instance
  }

  readonly #catalogue = new Map<string, Gifts>()
  readonly #loads = new SingleFlight<Gifts, string>()
  readonly #api: Pick<AppChatGiftApiService, 'fetchGiftList'>
  readonly #preferences: Preferences
  readonly #clock: Pick<Clock, 'now'>

  constructor(options: GiftCatalogOptions = {}) {
    this.#api = options.api ?? new AppChatGiftApiService()
    this.#preferences = options.preferences ?? browserPreferences
    this.#clock = options.clock ?? systemClock
    for (const scene of ['OUTSIDE_ROOM', 'VOICE_ROOM']) this.#restore(scene)
  }

  getCachedGifts(scene: string): Gifts {
    return this.#catalogue.get(ChatGiftScene.normalize(scene)) ?? []
  }

  /** Asks the back end. Fails with a text for the user, and the gifts that are known stay. */
  refresh(scene: string): Promise<Gifts> {
    const name = ChatGiftScene.normalize(scene)
    return this.#loads.run(async () => {
      const gifts = await this.#api.fetchGiftList(name)
      this.#catalogue.set(name, gifts)
      this.#keep(name, gifts)
      return gifts
    }, name)
  }

  #restore(scene: string): void {
    try {
      const text = this.#preferences.get(keyOf(scene)) ?? ''
      if (text.trim() !== '') this.#catalogue.set(scene, readGifts(asMap(parseJson(text)).gifts))
    } catch (error) {
      logger.error(`礼物目录缓存解析失败: scene=${scene}`, { error })
    }
  }

  #keep(scene: string, gifts: Gifts): void {
    try {
      const updatedAt = localDateTimeText(this.#clock.now())
      const entry = { scene, updatedAt, gifts: gifts.map((gift) => gift.toJson()) }
      this.#preferences.set(keyOf(scene), JSON.stringify(entry))
    } catch (error) {
      logger.error(`礼物目录缓存写入失败: scene=${scene} giftCount=${gifts.length}`, { error })
    }
  }
}
