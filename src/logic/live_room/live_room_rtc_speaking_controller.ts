import { computed, type ReadonlySignal } from '@preact/signals'
import { reactive } from '../../lib_base/controller/reactive'

/** Lights up who is speaking: a view that asks about one user is drawn again only when that one starts or stops. */
export class LiveRoomRtcSpeakingController {
  @reactive accessor #speaking: ReadonlySet<string> = new Set()
  readonly #lights = new Map<string, ReadonlySignal<boolean>>()

  update(rtcUserIds: ReadonlySet<string>): void {
    this.#speaking = rtcUserIds
  }

  isSpeaking(rtcUserId: string): boolean {
    const id = rtcUserId.trim()
    const light = this.#lights.get(id) ?? computed(() => id !== '' && this.#speaking.has(id))
    this.#lights.set(id, light)
    return light.value
  }
}
