/*
 * Holds the snapshot that a video session publishes on each change. Fields left out take the
 * values of an idle player, so a new state is not loading, not ready and without an error unless
 * told otherwise.
 */
import { normalizeAspectRatio } from '../../../lib_base/util/aspect_ratio'
import { record } from '../../../lib_base/util/record'

interface AppVideoPlayerStateFields {
  readonly isLoading: boolean
  readonly isReady: boolean
  readonly isPlaying: boolean
  readonly aspectRatio: number
  readonly durationMs: number
  readonly positionMs: number
  readonly errorMessage: string | undefined
}

const nothing: AppVideoPlayerStateFields = {
  isLoading: false,
  isReady: false,
  isPlaying: false,
  aspectRatio: 1,
  durationMs: 0,
  positionMs: 0,
  errorMessage: undefined,
}

/** What a video session tells its users. */
export class AppVideoPlayerState extends record<AppVideoPlayerStateFields>() {
  static readonly initial = new AppVideoPlayerState()
  static readonly loading = new AppVideoPlayerState({ isLoading: true })

  constructor(fields: Partial<AppVideoPlayerStateFields> = {}) {
    super({ ...nothing, ...fields })
  }

  get hasError(): boolean {
    // A message of spaces only counts as no error, the same as undefined.
    return (this.errorMessage ?? '').trim() !== ''
  }

  /** Kept within what pages lay out well. */
  get safeAspectRatio(): number {
    return normalizeAspectRatio(this.aspectRatio)
  }
}
