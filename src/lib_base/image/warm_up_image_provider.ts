import { loadImage } from '../../platform/image_edit/picture_size'
import { withTimeLimit } from '../controller/time_limit'
import { ImageUtils } from './image_utils'

/** Has a picture at hand for the page that opens next, and keeps that waiting only this long. Never fails. */
export async function warmUpImageProvider(text: string, { timeoutMs = 80 } = {}): Promise<void> {
  const source = ImageUtils.resolveImageProvider(text)
  if (!source) return
  const ready = ImageUtils.open(source).then(({ src, release }) => loadImage(src).finally(release))
  await withTimeLimit(ready, timeoutMs).catch(() => {})
}
