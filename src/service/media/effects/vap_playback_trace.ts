import { logger } from '../../../lib_base/log/x_log'
import { fingerprint } from '../../../lib_base/net/request_id'
import type { Clock } from '../../../platform/clock/clock'

type Stage = 'ready' | 'firstFrame' | 'completed' | 'error'

/** Logs how long each stage of a playback took. A new playback, or one after the last has ended, starts at zero. */
export class VapPlaybackTrace {
  #playbackKey = ''
  #startedAt: number | undefined
  readonly #logged = new Set<Stage>()

  constructor(private readonly clock: Clock) {}

  start(playbackKey: string, isCached: boolean): void {
    if (playbackKey === this.#playbackKey && this.#startedAt !== undefined) return
    this.#playbackKey = playbackKey
    this.#startedAt = this.clock.elapsed()
    this.#logged.clear()
    logger.info(`${this.#line('start')} cacheHint=${isCached ? 'cached' : 'unknown'}`)
  }

  stop(): void {
    this.#startedAt = undefined
  }

  /** Call `start` first. Each stage but an error is logged once. */
  reach(stage: Stage): void {
    const elapsedMs = Math.round(this.clock.elapsed() - (this.#startedAt ?? this.clock.elapsed()))
    const line = `${this.#line(stage)} elapsedMs=${elapsedMs}`
    if (stage === 'error') logger.warning(line)
    else if (!this.#logged.has(stage)) logger.info(line)
    this.#logged.add(stage)
    if (stage === 'completed' || stage === 'error') this.stop()
  }

  #line(stage: string): string {
    const tag = Number.parseInt(fingerprint(this.#playbackKey), 36).toString(16)
    return `VAP 播放阶段: stage=${stage} playbackTag=${tag}`
  }
}
