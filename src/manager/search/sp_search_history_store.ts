import { logger } from '../../lib_base/log/x_log'
import { parseJson } from '../../lib_base/util/json'
import { readTextList } from '../../lib_base/util/record_reader'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'

const most = 7

/** What each user of this phone has searched for, the latest first. */
export class SpSearchHistoryStore {
  constructor(private readonly preferences: Preferences = browserPreferences) {}

  loadHistory(userId: string): readonly string[] {
    try {
      return readTextList(parseJson(this.preferences.get(keyOf(userId)) || '[]')).slice(0, most)
    } catch (error) {
      logger.warning(`搜索历史加载失败: ${error}`)
      return []
    }
  }

  /** Gives the new list. The same word in other letters takes the old one's place. */
  saveKeyword(userId: string, keyword: string): readonly string[] {
    const words = [keyword, ...this.loadHistory(userId)]
    const lower = words.map((word) => word.toLowerCase())
    const history = words.filter((_, at) => lower.indexOf(lower[at]!) === at).slice(0, most)
    this.preferences.set(keyOf(userId), JSON.stringify(history))
    return history
  }

  clearHistory(userId: string): void {
    this.preferences.set(keyOf(userId), '[]')
  }
}

const keyOf = (userId: string) => `search_history_v1_${userId.trim() || 'guest'}`
