interface PickOptions {
  readonly multiple?: boolean
  /** Videos in place of photos. */
  readonly videos?: boolean
  /** Takes one photo with the camera. */
  readonly capture?: boolean
}

/** Photos from the phone's library or its camera. None when the user cancels. */
export type PickImages = (options?: PickOptions) => Promise<readonly File[]>

/** The system's own picker. A browser opens it only right after a tap; at another time it gives none. */
export const pickImages: PickImages = ({ multiple = false, capture = false, videos = false } = {}) => {
  if (navigator.userActivation?.isActive === false) return Promise.resolve([])
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = videos ? 'video/*' : 'image/*'
  input.multiple = multiple
  if (capture) input.capture = 'environment'
  return new Promise((answer) => {
    input.addEventListener('change', () => answer([...(input.files ?? [])]))
    input.addEventListener('cancel', () => answer([]))
    input.click()
  })
}
