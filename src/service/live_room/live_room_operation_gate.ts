import { withTimeLimit } from '../../lib_base/controller/time_limit'
import { logger } from '../../lib_base/log/x_log'
import { ApiFailure, LostAnswer } from '../../lib_base/net/api_result'
import { type Clock, systemClock } from '../../platform/clock/clock'

/** How long a join without a limit waits for the leave before it. Then it joins now, and again after the leave. */
const waitLimitMs = 10_000
/** How often a leave without an answer is tried again, until the back end puts the user out by itself. */
const leaveAgainMs = 5_000
const silenceLimitMs = 90_000

export interface RoomOperations<T> {
  readonly join: () => Promise<T>
  readonly leave: () => Promise<void>
  /** A join that takes longer has failed, and is undone when it succeeds after all. */
  readonly limitMs?: number
  /** A late leave may have put the user out meanwhile: what came with being inside, such as the sound, has ended then. */
  readonly onJoinedAgain?: () => void
  /** The user may have come back in another window, which a late leave mustn't put out. */
  readonly isBackElsewhere?: () => boolean
}

type WayOut = Pick<RoomOperations<unknown>, 'leave' | 'isBackElsewhere'>

/** One stay's wish to be in a room. */
export interface RoomVisit<T> {
  /** What the join has answered. */
  readonly entry: Promise<T>
  /** To be called also when the join has failed. The room is left once nobody here wants to be in it. */
  leave(): Promise<void>
}

/**
 * Brings the joins and leaves of a room in order, whichever stay they belong to: a late answer leaves nobody in a room
 * that they have left, and an old stay that ends puts nobody out of a room that they have entered again.
 */
export class LiveRoomOperationGate {
  readonly #doors = new Map<string, Door>()
  readonly #clock: Clock

  constructor(clock = systemClock) {
    this.#clock = clock
  }

  enter<T>(roomId: string, operations: RoomOperations<T>): RoomVisit<T> {
    const door = this.#doors.get(roomId) ?? new Door(roomId, this.#clock, () => this.#doors.delete(roomId))
    this.#doors.set(roomId, door)
    return door.enter(operations)
  }
}

class Door {
  readonly #visits = new Set<object>()
  #isInside = false
  /** Joins and leaves that have no answer yet. */
  #pending = 0
  #leaving: Promise<void> | undefined

  constructor(
    private readonly roomId: string,
    private readonly clock: Clock,
    private readonly onDeserted: () => void,
  ) {}

  enter<T>({ join, limitMs, onJoinedAgain, ...out }: RoomOperations<T>): RoomVisit<T> {
    const visit = {}
    this.#visits.add(visit)
    const enter = async () => {
      const leaving = this.#leaving
      const isLate = !(await this.#hasLeft(limitMs))
      if (!this.#visits.has(visit)) throw new Error('已离开房间')
      const joined = this.#join(join, out)
      if (isLate) {
        // That late leave may take the user out of the room after this join.
        void Promise.allSettled([leaving, joined])
          .then(async () => {
            if (this.#visits.has(visit)) await this.#join(join, out)
            if (this.#visits.has(visit)) onJoinedAgain?.()
          })
          .catch(() => {})
      }
      return limitMs === undefined ? joined : withTimeLimit(joined, limitMs, this.clock)
    }
    return {
      entry: enter(),
      leave: async () => {
        if (!this.#visits.delete(visit)) return
        if (this.#visits.size > 0) logger.info(`语音厅忽略旧代离房: roomId=${this.roomId}`)
        else await this.#leaveUnwanted(out)
      },
    }
  }

  /** False when the leave takes too long. A join with a limit fails then. */
  async #hasLeft(limitMs: number | undefined): Promise<boolean> {
    if (!this.#leaving) return true
    try {
      await withTimeLimit(
        this.#leaving.catch(() => {}),
        limitMs ?? waitLimitMs,
        this.clock,
      )
      return true
    } catch {
      if (limitMs !== undefined) throw new Error(`聊天室旧代回收超时，当前加入已降级: ${this.roomId}`)
      return false
    }
  }

  async #join<T>(join: () => Promise<T>, out: WayOut): Promise<T> {
    this.#pending++
    try {
      const entry = await join()
      this.#isInside = true
      return entry
    } catch (error) {
      // Unless the back end has refused the join, the user may be inside.
      this.#isInside ||= !(error instanceof ApiFailure) || error instanceof LostAnswer
      throw error
    } finally {
      this.#pending--
      if (this.#visits.size === 0) void this.#leaveUnwanted(out).catch(() => {})
    }
  }

  async #leaveUnwanted(out: WayOut, since = this.clock.elapsed()): Promise<void> {
    if (this.#isInside) {
      this.#isInside = false
      this.#pending++
      const before = this.#leaving
      const leaving = (async () => {
        // With no earlier leave to wait for, this one goes out at once: the user may be signing out.
        if (before) await before.catch(() => {})
        if (this.#visits.size === 0) await out.leave()
        // Somebody has come back meanwhile.
        else this.#isInside = true
      })()
      this.#leaving = leaving
      try {
        await leaving
      } catch (error) {
        if (error instanceof LostAnswer) this.#leaveLater(out, since)
        throw error
      } finally {
        this.#pending--
        if (this.#leaving === leaving) this.#leaving = undefined
      }
    }
    if (this.#visits.size === 0 && this.#pending === 0) this.onDeserted()
  }

  /** Until the back end hears of it, everybody else sees the user on their seat. */
  #leaveLater(out: WayOut, since: number): void {
    this.#isInside = true
    this.#pending++
    this.clock.after(leaveAgainMs, () => {
      this.#pending--
      if (this.#visits.size > 0) return
      this.#isInside = this.clock.elapsed() - since < silenceLimitMs && !out.isBackElsewhere?.()
      void this.#leaveUnwanted(out, since).catch(() => {})
    })
  }
}
