import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { parseJson } from '../../lib_base/util/json'
import { isMap } from '../../lib_base/util/record_reader'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { ImChatProfile, ImChatProfileCacheSnapshot } from '../../model/im/im_chat_profile'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { ImApiGateway } from './im_api_gateway'

/** How many profiles one prefetch asks for at a time. */
const concurrency = 4
/** How long nobody asks again after a failure. */
const backoffMs = 300_000
/** How long a profile stays fresh that is marked as unavailable, as the profiles of absent people are. */
const recentMs = 60_000
/** How long any other profile stays fresh in a list. People change their names and pictures. */
const listedMs = 600_000

const keyOf = (userId: string) => `im_profile_cache_v1_${userId}`

/** What is known of the people that one signed-in user chats with. It goes when another user comes. */
class UserCache {
  readonly profiles = new Map<string, ImChatProfileCacheSnapshot>()
  /** For those whose prefetch failed. */
  readonly placeholders = new Map<string, ImChatProfile>()
  readonly requests = new SingleFlight<ImChatProfile, string>()
  readonly heldBackUntil = new Map<string, number>()

  constructor(
    readonly userId: string,
    readonly generation: number,
  ) {}

  /** The profile, unless it has to be asked for again. */
  fresh(id: string, now: number, lastsMs: number): ImChatProfile | undefined {
    const known = this.profiles.get(id)
    if (!known) return undefined
    const { profile, updatedAtMillis } = known
    return updatedAtMillis > now - (profile.available ? lastsMs : recentMs) ? profile : undefined
  }

  find(id: string): ImChatProfile | undefined {
    return this.profiles.get(id)?.profile ?? this.placeholders.get(id)
  }
}

export interface ImProfileStoreOptions {
  /** Who is signed in; blank when nobody is. */
  readonly currentUserId: () => string
  readonly api?: ImApiGateway
  readonly preferences?: Preferences
  readonly clock?: Clock
}

/** The names, avatars and decorations of the people one chats with, for every screen that shows them. */
export class ImProfileStore {
  readonly #currentUserId: () => string
  readonly #api: ImApiGateway
  readonly #preferences: Preferences
  readonly #clock: Clock
  #cache = new UserCache('', 0)
  /** Whose profiles stay on the device until they are cleared. */
  #storedUserId = ''
  /** How many prefetches run. What they bring is stored together. */
  #prefetchCount = 0

  constructor({ currentUserId, api, preferences, clock }: ImProfileStoreOptions) {
    this.#currentUserId = () => currentUserId().trim()
    this.#api = api ?? registry.tryFind(ImApiGateway) ?? new ImApiGateway()
    this.#preferences = preferences ?? browserPreferences
    this.#clock = clock ?? systemClock
  }

  /** The registry calls it when it takes the store in. */
  open(): void {
    this.#load()
  }

  getCachedProfile(userId: string): ImChatProfile | undefined {
    return this.#own().find(userId.trim())
  }

  getCachedProfiles(userIds: readonly string[]): ReadonlyMap<string, ImChatProfile> {
    const cache = this.#own()
    const found = distinct(userIds).map((id) => [id, cache.find(id)] as const)
    return new Map(found.filter((entry): entry is [string, ImChatProfile] => entry[1] !== undefined))
  }

  /** From the store, else from the back end, which may fail. Undefined for a blank id. */
  async getSingleProfile(
    userId: string,
    { forceRefresh = false }: { readonly forceRefresh?: boolean } = {},
  ): Promise<ImChatProfile | undefined> {
    const id = userId.trim()
    return id === '' ? undefined : this.#request(id, { forceRefresh })
  }

  /** Fetches what is missing or old. Who can't be fetched stays as known, or gets a stand-in with the id for a name. */
  async prefetchProfiles(userIds: readonly string[]): Promise<ReadonlyMap<string, ImChatProfile>> {
    const cache = this.#own()
    const ids = distinct(userIds)
    const missing = ids.filter((id) => !cache.fresh(id, this.#clock.now(), listedMs))
    if (missing.length === 0) return this.getCachedProfiles(ids)
    const work = async () => {
      for (let id = missing.shift(); id !== undefined; id = missing.shift()) await this.#prefetch(id)
    }
    this.#prefetchCount++
    await Promise.all(Array.from({ length: Math.min(concurrency, missing.length) }, work))
    this.#prefetchCount--
    if (this.#isCurrent(cache)) this.#store(cache)
    return this.getCachedProfiles(ids)
  }

  /** Forgets everyone, here and on the device. */
  clearCache(): void {
    logger.info(`IM 资料缓存清理开始: userId=${this.#cache.userId}`)
    // After a logout the cache may already be nobody's, because a view has asked for profiles since.
    const stored = this.#cache.userId || this.#storedUserId
    this.#cache = new UserCache(this.#currentUserId(), this.#cache.generation + 1)
    if (stored !== '') this.#write(stored, '')
  }

  /** The signed-in user's profiles, never another's. */
  #own(): UserCache {
    const userId = this.#currentUserId()
    if (this.#cache.userId !== userId) {
      logger.info(`IM 资料缓存检测到用户切换: from=${this.#cache.userId} to=${userId}`)
      this.#load()
    }
    return this.#cache
  }

  #load(): void {
    const userId = this.#currentUserId()
    const cache = new UserCache(userId, this.#cache.generation + 1)
    this.#cache = cache
    if (userId === '') {
      logger.info('IM 资料缓存加载已跳过: 当前未登录')
      return
    }
    this.#storedUserId = userId
    const text = this.#preferences.get(keyOf(userId))?.trim() ?? ''
    if (text === '') {
      logger.info(`IM 资料缓存为空: userId=${userId}`)
      return
    }
    try {
      const json = parseJson(text)
      if (!isMap(json)) {
        logger.warning(`IM 资料缓存格式异常: userId=${userId}`)
        return
      }
      for (const [key, value] of Object.entries(json)) {
        const id = key.trim()
        if (id !== '' && isMap(value)) cache.profiles.set(id, ImChatProfileCacheSnapshot.fromJson(value))
      }
      logger.info(`IM 资料缓存加载完成: userId=${userId} count=${cache.profiles.size}`)
    } catch (error) {
      logger.error(`IM 资料缓存解析失败: userId=${userId}`, { error })
    }
  }

  async #request(
    id: string,
    { forceRefresh = false, lastsMs = Number.POSITIVE_INFINITY },
  ): Promise<ImChatProfile> {
    const cache = this.#own()
    if (!forceRefresh) {
      const known = cache.fresh(id, this.#clock.now(), lastsMs)
      if (known) return known
      const until = cache.heldBackUntil.get(id) ?? 0
      if (until > this.#clock.now()) {
        logger.info(`IM 资料请求命中退避窗口: userId=${id} until=${new Date(until).toISOString()}`)
        throw new Error('用户资料请求退避中')
      }
    }
    return cache.requests.run(() => this.#fetch(cache, id, forceRefresh), id)
  }

  async #fetch(cache: UserCache, id: string, forceRefresh: boolean): Promise<ImChatProfile> {
    try {
      const profile = await this.#api.fetchSimpleInfo(id)
      if (this.#isCurrent(cache)) this.#keep(cache, profile)
      else {
        const { userId, generation } = this.#cache
        logger.info(
          `IM 资料请求结果已忽略: userId=${id} requestUserId=${cache.userId} loadedUserId=${userId} generation=${cache.generation}/${generation}`,
        )
      }
      return profile
    } catch (error) {
      if (this.#isCurrent(cache)) cache.heldBackUntil.set(id, this.#clock.now() + backoffMs)
      logger.error(
        `IM 资料请求失败: userId=${id} forceRefresh=${forceRefresh} requestUserId=${cache.userId}`,
        { error },
      )
      throw error
    }
  }

  /** The cache's user is still signed in, and nobody has cleared it. */
  #isCurrent(cache: UserCache): boolean {
    return this.#cache === cache && cache.userId === this.#currentUserId()
  }

  #keep(cache: UserCache, profile: ImChatProfile): void {
    const { userId } = profile
    cache.profiles.set(
      userId,
      new ImChatProfileCacheSnapshot({ profile, updatedAtMillis: this.#clock.now() }),
    )
    cache.heldBackUntil.delete(userId)
    cache.placeholders.delete(userId)
    this.#store(cache)
  }

  #store(cache: UserCache): void {
    if (this.#prefetchCount > 0) return
    const stored = [...cache.profiles].map(([id, snapshot]) => [id, snapshot.toJson()])
    if (cache.userId !== '') this.#write(cache.userId, JSON.stringify(Object.fromEntries(stored)))
  }

  #write(userId: string, text: string): void {
    try {
      this.#preferences.set(keyOf(userId), text)
    } catch (error) {
      const count = this.#cache.profiles.size
      logger.error(`IM 资料缓存持久化失败: userId=${userId} count=${count}`, { error })
    }
  }

  async #prefetch(id: string): Promise<void> {
    const cache = this.#cache
    try {
      await this.#request(id, { lastsMs: listedMs })
    } catch (error) {
      logger.error(`IM 资料预取失败，降级使用兜底资料: userId=${id} forceRefresh=false`, { error })
      if (!cache.placeholders.has(id)) cache.placeholders.set(id, ImChatProfile.standIn(id))
    }
  }
}

const distinct = (ids: readonly string[]): string[] => [
  ...new Set(ids.map((id) => id.trim()).filter((id) => id !== '')),
]
