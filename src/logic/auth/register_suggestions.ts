import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import type { RegisterInfoResp } from '../../model/user/register_info_resp'
import { nextMicros } from '../../platform/clock/clock'
import { failureToast } from './failure_toast'

/** Avatars and nicknames for who doesn't want to think of any. */
export class RegisterSuggestions {
  @reactive accessor isLoading = false
  @reactive accessor items: readonly RegisterInfoResp[] = []
  readonly #owner: { readonly isAlive: boolean }
  readonly #fetch: () => Promise<readonly RegisterInfoResp[]>
  /** The nicknames that haven't been offered yet. */
  #nicknames: readonly string[] = []

  constructor(owner: { readonly isAlive: boolean }, fetch: () => Promise<readonly RegisterInfoResp[]>) {
    this.#owner = owner
    this.#fetch = fetch
  }

  /** True when new ones have come. */
  async load(forceRefresh: boolean): Promise<boolean> {
    if (this.isLoading) {
      logger.info('资料完善推荐头像加载已忽略: 正在加载')
      return false
    }
    if (!forceRefresh && this.items.length > 0) {
      logger.info(
        `资料完善推荐头像加载已忽略: forceRefresh=${forceRefresh} currentCount=${this.items.length}`,
      )
      return false
    }
    this.isLoading = true
    const traceId = `profile_setup_suggestions_${nextMicros()}`
    logger.info(`资料完善推荐头像加载开始: traceId=${traceId} forceRefresh=${forceRefresh}`)
    try {
      const items = distinct(await this.#fetch())
      if (!this.#owner.isAlive) return false
      this.items = items
      this.restartNicknames()
      logger.info(`资料完善推荐头像加载成功: traceId=${traceId} count=${items.length}`)
      return true
    } catch (error) {
      logger.error(`资料完善推荐头像加载失败: traceId=${traceId}`, { error })
      if (this.#owner.isAlive) failureToast(error, '获取推荐头像失败，请稍后重试')
      return false
    } finally {
      this.isLoading = false
    }
  }

  /** Undefined after the last one. */
  nextNickname(): string | undefined {
    const [next, ...others] = this.#nicknames
    this.#nicknames = others
    return next
  }

  restartNicknames(): void {
    this.#nicknames = this.items.map((item) => item.nickname.trim()).filter((nickname) => nickname !== '')
  }
}

function distinct(items: readonly RegisterInfoResp[]): readonly RegisterInfoResp[] {
  const found = new Map<string, RegisterInfoResp>()
  for (const item of items) {
    const key = `${item.avatar.trim()}|${item.nickname.trim()}`
    if (key !== '|' && !found.has(key)) found.set(key, item)
  }
  return [...found.values()]
}
