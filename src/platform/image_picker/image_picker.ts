interface PickOptions {
  readonly multiple?: boolean
  /** Videos in place of photos. */
  readonly videos?: boolean
  /** Takes one photo with the camera. */
  readonly capture?: boolean
}

/** Photos from the phone's library or its camera. None when the user cancels. */
export type PickImages = (options?: PickOptions) => Promise<readonly File[]>

/** Chromium before 113 doesn't tell that a picker was cancelled. */
const tellsOfCancelling = () => !(Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 113)
/** The second of two quick taps comes before the picker covers the page. */
const quickTapMs = 1_000

/** The system's own picker. A browser opens it only right after a tap; at another time it gives none. */
export const pickImages: PickImages = ({ multiple = false, capture = false, videos = false } = {}) => {
  if (navigator.userActivation?.isActive === false) return Promise.resolve([])
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = videos ? 'video/*' : 'image/*'
  input.multiple = multiple
  if (capture) input.capture = 'environment'
  // Safari forgets one that stands nowhere, and with it what the user has chosen.
  input.hidden = true
  document.body.append(input)
  const closing = new AbortController()
  return new Promise<readonly File[]>((answer) => {
    input.addEventListener('change', () => answer([...(input.files ?? [])]))
    input.addEventListener('cancel', () => answer([]))
    const openedAt = performance.now()
    // Who touches the page again has left the picker.
    const touched = ({ timeStamp }: Event) => timeStamp - openedAt > quickTapMs && answer([])
    if (!tellsOfCancelling())
      addEventListener('pointerdown', touched, { capture: true, signal: closing.signal })
    input.click()
  }).finally(() => {
    closing.abort()
    input.remove()
  })
}
