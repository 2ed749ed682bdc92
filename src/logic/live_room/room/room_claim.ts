import type { MediaSessionCoordinator } from '../../../manager/media/media_session_coordinator'

/** The room's hold on the phone's microphone and speaker. */
export class RoomClaim {
  constructor(
    private readonly media: MediaSessionCoordinator,
    private readonly routeScopeId: string,
  ) {}

  get isHeld(): boolean {
    const { currentClaim } = this.media
    return currentClaim?.kind === 'liveRoom' && currentClaim.scopeId === this.routeScopeId
  }

  take(): boolean {
    return this.media.claimLiveRoom(this.routeScopeId)
  }

  release(): void {
    this.media.releaseLiveRoom(this.routeScopeId)
  }

  /** Why it can't be had now. */
  get refusal(): string {
    return this.media.hasActiveCall ? '当前正在通话中，请先结束通话' : '当前已在语音房中，请先退出房间'
  }
}
