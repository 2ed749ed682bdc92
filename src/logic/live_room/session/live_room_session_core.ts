import { batch } from '@preact/signals'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { EventStream } from '../../../lib_base/util/event_stream'
import type { LiveRoomChatroomEntries } from '../../../model/live_room/events/live_room_chatroom_entries'
import { LiveRoomEntryKey } from '../../../model/live_room/events/live_room_chatroom_entries'
import type { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import { mergeChatroomEntriesIntoSessionSnapshot } from '../../../model/live_room/session/live_room_realtime_merge'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import {
  LiveRoomSessionState,
  type LiveRoomSessionStateChanges,
} from '../../../model/live_room/session/live_room_session_state'
import { type Clock, systemClock } from '../../../platform/clock/clock'
import { LiveRoomSessionReducer } from './live_room_session_reducer'

/** From entering a room to leaving it, or to entering it again. What belongs to it ends with it. */
export class LiveRoomStay extends Lifetime {
  get isCurrent(): boolean {
    return this.isAlive
  }
}

/** What the roles of a session share: its one state, and the stay that they work for. */
export class LiveRoomSessionCore extends Lifetime {
  @reactive private accessor latest: LiveRoomSessionState
  readonly states = new EventStream<LiveRoomSessionState>()
  /** The state that `states` tells of now, and those that have come since. */
  #untold: LiveRoomSessionState[] = []
  stay: LiveRoomStay
  /** As the chatroom has told them last. */
  #entries: LiveRoomChatroomEntries = new Map()

  constructor(
    routeArgs: LiveRoomRouteArgs,
    override readonly clock: Clock = systemClock,
  ) {
    super(clock)
    this.latest = LiveRoomSessionState.initial(routeArgs)
    this.stay = new LiveRoomStay(clock)
    this.stay.close()
  }

  get state(): LiveRoomSessionState {
    return this.latest
  }

  /**
   * Change it at once, never after a wait with what was read before. `states` tells of each state, also of one that a
   * listener brings about: that comes next, when everybody has heard of this one.
   */
  set state(next: LiveRoomSessionState) {
    batch(() => {
      this.latest = next
      if (!this.isAlive || this.#untold.push(next) > 1) return
      for (const state of this.#untold) this.states.emit(state)
      this.#untold = []
    })
  }

  /** For what changes all the time and is told in another way. */
  keepQuiet(state: LiveRoomSessionState): void {
    this.latest = state
  }

  /** The room as it is bound. None while it is being left, nor before. */
  get snapshot(): LiveRoomSessionSnapshot | undefined {
    return this.stay.isCurrent ? this.state.snapshot : undefined
  }

  beginStay(): LiveRoomStay {
    this.endStay()
    this.#entries = new Map()
    this.stay = this.own(new LiveRoomStay(this.clock))
    return this.stay
  }

  endStay(): void {
    this.disown(this.stay)
  }

  change(changes: LiveRoomSessionStateChanges): void {
    this.state = this.state.copyWith({ lastSyncedAtMillis: this.clock.now(), ...changes })
  }

  bind(snapshot: LiveRoomSessionSnapshot): void {
    this.state = LiveRoomSessionReducer.bindSnapshot(this.state, snapshot, this.clock.now())
  }

  /** With all that the chatroom has told since. */
  withEntries(snapshot: LiveRoomSessionSnapshot): LiveRoomSessionSnapshot {
    return mergeChatroomEntriesIntoSessionSnapshot(snapshot, this.#entries)
  }

  bindEntries(entries: LiveRoomChatroomEntries): void {
    this.#entries = entries
    const { snapshot } = this
    if (!snapshot) return
    const next = this.withEntries(snapshot)
    if (next === snapshot) return
    const applicants = entries.has(LiveRoomEntryKey.seatRequests) ? 'known' : 'perhaps'
    this.state = LiveRoomSessionReducer.bindSnapshot(this.state, next, this.clock.now(), { applicants })
  }
}
