/**
 * Keeps the latest picture of each user and the elements that ask for one, and joins them in
 * either order: a new track and a new element both end in the same fill step, which sets the
 * stream, the mirroring and the playback. Closing clears the pictures first, so that this step
 * then blanks the elements.
 */
interface Picture {
  readonly track: MediaStreamTrack
  readonly isMirrored: boolean
}

interface View {
  readonly uid: number
  readonly element: HTMLVideoElement
}

/** Brings pictures and the elements that show them together, whichever comes first. */
export class VideoViews {
  readonly #pictures = new Map<number, Picture>()
  readonly #views = new Set<View>()

  set(uid: number, track: MediaStreamTrack | undefined, isMirrored = false): void {
    // The same track again leaves the elements untouched, and so does undefined for a user without
    // a picture.
    if (this.#pictures.get(uid)?.track === track) return
    if (track) this.#pictures.set(uid, { track, isMirrored })
    else this.#pictures.delete(uid)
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
      // Only the first call finds the view, so a late second one can't blank an element that shows
      // something else by then.
      if (this.#views.delete(view)) element.srcObject = null
    }
  }

  close(): void {
    this.#pictures.clear()
    for (const view of this.#views) this.#fill(view)
    this.#views.clear()
  }

  #fill({ uid, element }: View): void {
    const picture = this.#pictures.get(uid)
    element.srcObject = picture ? new MediaStream([picture.track]) : null
    element.style.scale = picture?.isMirrored ? '-1 1' : ''
    if (picture) void element.play().catch(() => {})
  }
}
