import { assetUrl } from '../../lib_base/util/asset_url'
import { downloadFile } from '../http/download_file'
import type { SvgaAnimation } from './svga_animation'

export type { SvgaAnimation, SvgaRun } from './svga_animation'

/** Brings the movie and, the first time, its player. Anything but a web address names a file of the app. */
export async function loadSvga(address: string): Promise<SvgaAnimation> {
  const url = /^https?:\/\//.test(address) ? address : assetUrl(address)
  const [{ SvgaAnimation }, file] = await Promise.all([import('./svga_animation'), downloadFile(url)])
  return SvgaAnimation.decode(file)
}
