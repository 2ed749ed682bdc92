import { readText } from '../../lib_base/util/record_reader'
import { browserPreferences } from '../../platform/preferences/preferences'
import { UserSnapshots } from './user_snapshots'

/** The digest of each user's youth-mode password, as this phone last knew it. Empty while the mode is off. */
export class YouthModeStore {
  readonly #snapshots: UserSnapshots

  constructor(preferences = browserPreferences) {
    this.#snapshots = new UserSnapshots('青少年模式', 'veltrano_youth_mode_snapshot_v1', preferences)
  }

  loadPasswordHash(userId: string): string {
    return readText(this.#snapshots.load(userId).passwordHash)
  }

  persistPasswordHash(hash: string, userId: string): void {
    const passwordHash = hash.trim()
    if (passwordHash === '') this.#snapshots.remove(userId)
    else this.#snapshots.save(userId, { passwordHash })
  }
}
