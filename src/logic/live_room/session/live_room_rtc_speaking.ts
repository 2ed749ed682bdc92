/*
 * Turns reports of each user's volume into the set of people who are speaking and the loudest one
 * among them. A report updates a map of voices, and the refresh that follows drops whoever has no
 * occupied seat, is muted or has been quiet too long. The result goes into the session state as
 * the active speaker and out through the stream of changes, but only when it differs from what was
 * shown last. A timer repeats the refresh when the next voice runs out, so lights go out even if
 * no further report comes.
 */
import { Lifetime } from '../../../lib_base/controller/lifetime'
import type { EventStream } from '../../../lib_base/util/event_stream'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoomRtcEvent } from '../../../model/live_room/session/live_room_rtc_event'
import type { SelfMicrophone } from './live_room_rtc_channel'
import type { LiveRoomSessionCore } from './live_room_session_core'

/** From this volume on, of 255, somebody is speaking. */
const loudVolume = 12
/** Lights don't go out between two words. */
const holdMs = 1_000

interface Voice {
  readonly volume: number
  readonly loudAt: number
}

/** Who is speaking, as far as they have a seat and aren't muted. */
export class LiveRoomRtcSpeaking extends Lifetime {
  readonly #voices = new Map<string, Voice>()
  #shown: ReadonlySet<string> = new Set()
  #cancelExpiry: (() => void) | undefined

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly microphone: SelfMicrophone,
    private readonly changes: EventStream<ReadonlySet<string>>,
  ) {
    super(core.clock)
    this.effect(() => {
      // The refresh runs after the effect has finished, and by then this object may have ended,
      // which is why the refresh first looks at isAlive.
      if (this.microphone.isSelfMicrophoneMuted) queueMicrotask(() => this.#refresh())
    })
    this.own(() => {
      this.#voices.clear()
      this.#show(new Set(), '')
    })
  }

  /** Everybody's volume, a few times a second. */
  hear({ rtcUserId, volume }: LiveRoomRtcEvent): void {
    const known = this.#voices.get(rtcUserId)
    // A quieter report changes the volume but not loudAt: 40 at 0 ms and 5 at 300 ms keep the
    // voice until 1,000 ms, ranked with 5.
    if (volume >= loudVolume) this.#voices.set(rtcUserId, { volume, loudAt: this.clock.now() })
    else if (known) this.#voices.set(rtcUserId, { ...known, volume })
    this.#refresh()
  }

  #refresh(): void {
    if (!this.isAlive) return
    const now = this.clock.now()
    const heard = this.#heardUserIds()
    for (const [rtcUserId, { loudAt }] of this.#voices) {
      if (!heard.has(rtcUserId) || now > loudAt + holdMs) this.#voices.delete(rtcUserId)
    }
    const voices = [...this.#voices]
    const [loudest] = voices.toSorted(([, a], [, b]) => b.volume - a.volume || b.loudAt - a.loudAt)
    this.#show(new Set(this.#voices.keys()), loudest?.[0] ?? '')
    this.#cancelExpiry?.()
    // A voice last loud at 5,000 is still held at 6,000 and dropped at 6,001, hence the extra
    // millisecond. Without voices the minimum is Infinity, so no timer is set then.
    const oldest = Math.min(...voices.map(([, { loudAt }]) => loudAt))
    this.#cancelExpiry =
      voices.length > 0 ? this.after(oldest + holdMs + 1 - now, () => this.#refresh()) : undefined
  }

  #heardUserIds(): ReadonlySet<string> {
    const { snapshot } = this.core
    const seats = seatsOf(snapshot?.room)
    const heard = new Set(seats.filter(({ status }) => status === 'occupied').map((seat) => seat.rtcUserId))
    if (this.microphone.isSelfMicrophoneMuted) heard.delete(snapshot?.rtcUserId ?? '')
    return heard
  }

  #show(speaking: ReadonlySet<string>, activeSpeakerRtcUserId: string): void {
    const { core } = this
    const isSame = speaking.size === this.#shown.size && [...speaking].every((id) => this.#shown.has(id))
    if (isSame && core.state.activeSpeakerRtcUserId === activeSpeakerRtcUserId) return
    this.#shown = speaking
    core.keepQuiet(core.state.copyWith({ activeSpeakerRtcUserId, lastSyncedAtMillis: this.clock.now() }))
    this.changes.emit(speaking)
  }
}
