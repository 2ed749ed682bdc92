interface View {
  readonly uid: number
  readonly element: HTMLVideoElement
}

/** Brings pictures and the elements that show them together, whichever comes first. */
export class VideoViews {
  readonly #tracks = new Map<number, MediaStreamTrack>()
  readonly #views = new Set<View>()

  set(uid: number, track: MediaStreamTrack | undefined): void {
    if (this.#tracks.get(uid) === track) return
    if (track) this.#tracks.set(uid, track)
    else this.#tracks.delete(uid)
    for (const view of this.#views) if (view.uid === uid) this.#fill(view)
  }

  show(uid: number, element: HTMLVideoElement): () => void {
    const view = { uid, element }
    this.#views.add(view)
    // The sound has a player of its own; a muted picture may always play.
    element.muted = true
    element.playsInline = true
    this.#fill(view)
    return () => {
      if (this.#views.delete(view)) element.srcObject = null
    }
  }

  close(): void {
    this.#tracks.clear()
    for (const view of this.#views) this.#fill(view)
    this.#views.clear()
  }

  #fill({ uid, element }: View): void {
    const track = this.#tracks.get(uid)
    element.srcObject = track ? new MediaStream([track]) : null
    if (track) void element.play().catch(() => {})
  }
}
