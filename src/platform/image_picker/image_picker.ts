export interface PickOptions {
  readonly multiple?: boolean
  /** Takes one photo with the camera. */
  readonly capture?: boolean
}

/** Photos from the phone's library or its camera. None when the user cancels. */
export type PickImages = (options?: PickOptions) => Promise<readonly File[]>

/** The system's own picker. It opens only right after a tap. */
export const pickImages: PickImages = ({ multiple = false, capture = false } = {}) => {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = 'image/*'
  input.multiple = multiple
  if (capture) input.capture = 'environment'
  return new Promise((answer) => {
    input.addEventListener('change', () => answer([...(input.files ?? [])]))
    input.addEventListener('cancel', () => answer([]))
    input.click()
  })
}
