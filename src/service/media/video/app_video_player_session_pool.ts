import { Lifetime } from '../../../lib_base/controller/lifetime'
import type { EffectResource } from '../../../model/media/effect_resource'
import type { Clock } from '../../../platform/clock/clock'
import { type AppVideoPlayerEngine, appVideoPlayerEngine } from './app_video_player_engine'
import type { AppVideoPlayerSession } from './app_video_player_session'

interface PooledVideoSession {
  readonly session: AppVideoPlayerSession
  lastUsedAtMillis: number
  cancelIdleRelease: () => void
}

/** Keeps the videos of recent effects loaded, so that one that repeats starts at once. It owns their sessions. */
export class AppVideoPlayerSessionPool extends Lifetime {
  readonly #entries = new Map<string, PooledVideoSession>()
  readonly #engine: AppVideoPlayerEngine
  readonly #maxSessions: number
  readonly #idleReleaseMs: number

  constructor(
    options: {
      readonly engine?: AppVideoPlayerEngine
      readonly maxSessions?: number
      readonly idleReleaseMs?: number
      readonly clock?: Clock
    } = {},
  ) {
    super(options.clock)
    this.#engine = options.engine ?? appVideoPlayerEngine
    this.#maxSessions = options.maxSessions ?? 2
    this.#idleReleaseMs = options.idleReleaseMs ?? 60_000
  }

  /** A session that plays the effect from its beginning. */
  async acquire(resource: EffectResource): Promise<AppVideoPlayerSession> {
    const key = videoKeyOf(resource)
    let known = this.#entries.get(key)
    if (known && isBroken(known.session)) {
      void this.#disposeKey(key)
      known = undefined
    }
    const entry = known ?? this.#add(key, resource)
    entry.cancelIdleRelease()
    await (known ? entry.session.seekTo(0) : entry.session.initialize())
    entry.lastUsedAtMillis = this.clock.now()
    await entry.session.play()
    return entry.session
  }

  /** Pauses the effect's session and keeps it for a while. */
  release(resource: EffectResource): void {
    const key = videoKeyOf(resource)
    const entry = this.#entries.get(key)
    if (!entry) return
    void entry.session.pause()
    entry.cancelIdleRelease()
    entry.cancelIdleRelease = this.after(this.#idleReleaseMs, () => void this.#disposeKey(key))
  }

  async dispose(): Promise<void> {
    for (const key of [...this.#entries.keys()]) await this.#disposeKey(key)
    this.close()
  }

  #add(key: string, { url }: EffectResource): PooledVideoSession {
    const entry: PooledVideoSession = {
      session: this.#engine.createSession({ type: 'network', path: url }, { playsMutedWhenRefused: true }),
      lastUsedAtMillis: this.clock.now(),
      cancelIdleRelease: () => {},
    }
    this.#entries.set(key, entry)
    while (this.#entries.size > this.#maxSessions) void this.#disposeKey(this.#leastRecentKey())
    return entry
  }

  #leastRecentKey(): string {
    const entries = [...this.#entries]
    return entries.sort(([, a], [, b]) => a.lastUsedAtMillis - b.lastUsedAtMillis)[0]?.[0] ?? ''
  }

  async #disposeKey(key: string): Promise<void> {
    const entry = this.#entries.get(key)
    this.#entries.delete(key)
    entry?.cancelIdleRelease()
    await entry?.session.dispose()
  }
}

/** Tells videos apart: the same one may come with a newly signed address each time. */
export const videoKeyOf = ({ cacheKey, url }: EffectResource): string => cacheKey.trim() || url.trim()

/** A failed session has an error or no controller; one that is still loading has a controller. */
const isBroken = ({ state, controller }: AppVideoPlayerSession): boolean => state.hasError || !controller
