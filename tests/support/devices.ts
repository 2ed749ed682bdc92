/** Every microphone and camera track that this window has opened. Runs in the page. */
export const tracks: MediaStreamTrack[] = []

const devices = navigator.mediaDevices
const getUserMedia = devices.getUserMedia.bind(devices)
devices.getUserMedia = async (constraints) => {
  const stream = await getUserMedia(constraints)
  tracks.push(...stream.getTracks())
  return stream
}

/** How many devices are on. */
export const lights = () => tracks.filter(({ readyState }) => readyState === 'live').length
