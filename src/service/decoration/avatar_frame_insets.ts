import { type Signal, signal } from '@preact/signals'
import { ImageUtils } from '../../lib_base/image/image_utils'
import { fallbackFrameInsets, frameInsets } from '../../model/decoration/avatar_frame_layout'
import type { EdgeInsets } from '../../model/decoration/edge_insets'
import type { FrameMetrics } from '../../platform/image_edit/frame_hole'
import { measureFrameAt } from '../../platform/image_edit/image_edit'

/** Each frame is measured once. One that can't be measured stays so until the next start. */
const frames = new Map<string, Signal<FrameMetrics | undefined>>()

/** Where an avatar sits in the frame at an address: in the usual place until the frame has been measured. */
export function avatarFrameInsets(url: string, side: number): EdgeInsets {
  const address = url.trim()
  const metrics = (frames.get(address) ?? begin(address)).value
  return metrics ? frameInsets(metrics, side) : fallbackFrameInsets(side)
}

function begin(address: string): Signal<FrameMetrics | undefined> {
  const metrics = signal<FrameMetrics | undefined>(undefined)
  frames.set(address, metrics)
  void measure(address).then((measured) => {
    metrics.value = measured
  })
  return metrics
}

/** Never fails. */
async function measure(url: string): Promise<FrameMetrics | undefined> {
  const source = ImageUtils.resolveImageProvider(url)
  if (!source) return undefined
  try {
    const { src, release } = await ImageUtils.open(source)
    return await measureFrameAt(src).finally(release)
  } catch {
    return undefined
  }
}
