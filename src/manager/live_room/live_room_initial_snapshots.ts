import type { LiveRoomSessionSnapshot } from '../../model/live_room/session/live_room_session_snapshot'

/**
 * Snapshots of rooms that are about to open, by the scope that they open under: who has just opened their own room
 * is in it already, and joins no more.
 */
export class LiveRoomInitialSnapshotRegistry {
  static readonly instance = new LiveRoomInitialSnapshotRegistry()
  readonly #snapshots = new Map<string, LiveRoomSessionSnapshot>()

  seed(routeScopeId: string, snapshot: LiveRoomSessionSnapshot): void {
    if (routeScopeId.trim() !== '') this.#snapshots.set(routeScopeId.trim(), snapshot)
  }

  /** Gives the scope's snapshot once. */
  consume(routeScopeId: string): LiveRoomSessionSnapshot | undefined {
    const snapshot = this.#snapshots.get(routeScopeId.trim())
    this.#snapshots.delete(routeScopeId.trim())
    return snapshot
  }
}
