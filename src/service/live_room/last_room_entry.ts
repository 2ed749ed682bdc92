import { randomUuid } from '../../lib_base/util/digest'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'

const key = 'live_room_entered_last'

/** Which of the phone's windows has entered a voice room last: the others mustn't take the user out of it any more. */
export class LastRoomEntry {
  readonly #window = randomUuid()

  constructor(private readonly preferences: Preferences = browserPreferences) {}

  note(roomId: string): void {
    this.preferences.set(key, `${this.#window} ${roomId}`)
  }

  isElsewhere(roomId: string): boolean {
    const [window, lastRoomId] = (this.preferences.get(key) ?? '').split(' ')
    return lastRoomId === roomId && window !== this.#window
  }
}
