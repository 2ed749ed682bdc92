/** Every microphone and camera track that this window has opened. Runs in the page. */
export const tracks: MediaStreamTrack[] = []
/** Each track that was copied from one of them, and from which. */
const copies = new Map<MediaStreamTrack, MediaStreamTrack>()

const devices = navigator.mediaDevices
const getUserMedia = devices.getUserMedia.bind(devices)
devices.getUserMedia = async ({ audio, ...constraints } = {}) => {
  // All made-up microphones give the same beep, so an echo canceller would silence them.
  const own = audio && { ...(audio as MediaTrackConstraints), echoCancellation: false }
  const stream = await getUserMedia({ ...constraints, audio: own })
  tracks.push(...stream.getTracks())
  return stream
}
const { clone } = MediaStreamTrack.prototype
MediaStreamTrack.prototype.clone = function () {
  const copy = clone.call(this)
  copies.set(copy, copies.get(this) ?? this)
  return copy
}

/** How many devices are on: each stays on until its last track has ended. */
export function lights(): number {
  const live = [...tracks, ...copies.keys()].filter(({ readyState }) => readyState === 'live')
  return new Set(live.map((track) => copies.get(track) ?? track)).size
}
