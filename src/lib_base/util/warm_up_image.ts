import { ImageUtils } from './image_utils'
import { withTimeLimit } from './time_limit'

/** Brings a picture that the next screen shows, and waits for it only so long. Never fails. */
export async function warmUpImageProvider(address: string, timeoutMs = 80): Promise<void> {
  const source = ImageUtils.resolveImageProvider(address)
  if (!source) return
  const brought = ImageUtils.open(source).then((image) => image.release())
  await withTimeLimit(brought, timeoutMs).catch(() => {})
}
