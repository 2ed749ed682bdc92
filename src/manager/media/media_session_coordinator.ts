import type { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'

export type MediaSessionKind = 'liveRoom' | 'call'

export interface MediaSessionClaim {
  readonly kind: MediaSessionKind
  /** A voice room's route scope id, or a call's id. */
  readonly scopeId: string
}

/**
 * Who has the phone's microphone and speaker: one voice room or one call. It only keeps the claim; the owners start
 * and stop their own sound, and only the holder gives the claim back.
 */
export class MediaSessionCoordinator {
  @reactive private accessor claim: MediaSessionClaim | undefined
  /** Ends the clip, the video or the recording that began last. */
  #endSound: (() => unknown) | undefined

  get currentClaim(): MediaSessionClaim | undefined {
    return this.claim
  }

  get hasActiveLiveRoom(): boolean {
    return this.claim?.kind === 'liveRoom'
  }

  get hasActiveCall(): boolean {
    return this.claim?.kind === 'call'
  }

  canClaimCall(callId: string): boolean {
    return this.#canClaim({ kind: 'call', scopeId: callId.trim() })
  }

  claimCall(callId: string): boolean {
    return this.#take({ kind: 'call', scopeId: callId.trim() })
  }

  claimLiveRoom(routeScopeId: string): boolean {
    return this.#take({ kind: 'liveRoom', scopeId: routeScopeId.trim() })
  }

  releaseCall(callId: string): void {
    this.#release({ kind: 'call', scopeId: callId.trim() })
  }

  releaseLiveRoom(routeScopeId: string): void {
    this.#release({ kind: 'liveRoom', scopeId: routeScopeId.trim() })
  }

  /** Ends the sound before, so that two are never heard together and none gets into a recording. */
  beginSound(end: () => unknown): void {
    const before = this.#endSound
    this.#endSound = end
    if (before !== end) void before?.()
  }

  forgetSound(end: () => unknown): void {
    if (this.#endSound === end) this.#endSound = undefined
  }

  #canClaim(claim: MediaSessionClaim): boolean {
    return claim.scopeId !== '' && (!this.claim || this.#holds(claim))
  }

  #holds({ kind, scopeId }: MediaSessionClaim): boolean {
    return this.claim?.kind === kind && this.claim.scopeId === scopeId
  }

  #take(claim: MediaSessionClaim): boolean {
    if (!this.#canClaim(claim)) return false
    this.claim = claim
    void this.#endSound?.()
    return true
  }

  #release(claim: MediaSessionClaim): void {
    if (this.#holds(claim)) this.claim = undefined
  }
}

/**
 * For what plays or records something: it ends when something else begins, or a call or a room. Call the result when it
 * begins.
 */
export function shareSound(owner: Lifetime, end: () => unknown): () => void {
  const media = registry.tryFind(MediaSessionCoordinator)
  owner.own(() => media?.forgetSound(end))
  return () => media?.beginSound(end)
}
