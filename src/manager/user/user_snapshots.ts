import { logger } from '../../lib_base/log/x_log'
import { localDateTimeText } from '../../lib_base/util/date_time'
import { parseJson } from '../../lib_base/util/json'
import { asMap, type JsonMap } from '../../lib_base/util/record_reader'
import { systemClock } from '../../platform/clock/clock'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'

/** What this phone remembers of one thing for each of its users, whoever is signed in now. */
export class UserSnapshots {
  readonly #name: string
  readonly #key: string
  readonly #preferences: Preferences

  /** The name is for log lines. */
  constructor(name: string, key: string, preferences = browserPreferences) {
    this.#name = name
    this.#key = key
    this.#preferences = preferences
  }

  /** Empty when there is none, or nothing that can be read. */
  load(userId: string): JsonMap {
    try {
      return asMap(parseJson(this.#preferences.get(this.#keyOf(userId))?.trim() || '{}'))
    } catch (error) {
      logger.error(`${this.#name}缓存解析失败: userId=${idOf(userId)}`, { error })
      return {}
    }
  }

  save(userId: string, fields: object): void {
    const updatedAt = localDateTimeText(systemClock.now())
    const snapshot = { userId: idOf(userId), ...fields, updatedAt }
    this.#preferences.set(this.#keyOf(userId), JSON.stringify(snapshot))
  }

  remove(userId: string): void {
    this.#preferences.remove(this.#keyOf(userId))
  }

  #keyOf(userId: string): string {
    return `${this.#key}:${idOf(userId)}`
  }
}

const idOf = (userId: string) => userId.trim() || 'anonymous'
