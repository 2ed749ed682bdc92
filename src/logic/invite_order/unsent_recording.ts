import type { ProfileVoiceDraft } from '../../model/auth/profile_voice_draft'
import { deleteRecording } from '../common/voice/voice_recording'

/**
 * What was said for a bid that isn't there yet. It outlives its page: who has left while it was on its way, and reads that
 * it failed, comes back to it. There is one at a time. What nobody comes back for goes when the next one takes its place,
 * or with the other temporary files.
 */
class UnsentRecording {
  #bid = ''
  #draft: ProfileVoiceDraft | undefined

  /** The bid is known by its companion and its order. */
  of(bid: string): ProfileVoiceDraft | undefined {
    return bid === this.#bid ? this.#draft : undefined
  }

  keep(bid: string, draft: ProfileVoiceDraft): void {
    if (this.#draft?.localPath !== draft.localPath) this.forget(this.#bid)
    this.#bid = bid
    this.#draft = draft
  }

  forget(bid: string): void {
    const draft = this.of(bid)
    if (!draft) return
    this.#draft = undefined
    void deleteRecording(draft.localPath)
  }
}

export const unsentRecording = new UnsentRecording()
