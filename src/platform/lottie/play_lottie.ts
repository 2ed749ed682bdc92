import type { AnimationItem } from 'lottie-web'
import { assetUrl } from '../../lib_base/util/asset_url'
import { asList, asMap, isMap, type JsonMap, readReal } from '../../lib_base/util/record_reader'
import { downloadFile } from '../http/download_file'
import { followSight } from '../motion/follow_sight'
import { prefersReducedMotion } from '../motion/reduced_motion'

interface LottieOptions {
  readonly loop: boolean
  /** The file is gone, or no movie. */
  readonly onError: (error: unknown) => void
}

/**
 * Plays a movie in an element, which sizes it, whenever that can be seen; only then are the file and its player
 * loaded. The result ends it and takes the picture away.
 */
export function playLottie(box: Element, address: string, { loop, onError }: LottieOptions): () => void {
  const isStill = prefersReducedMotion()
  let isSeen = false
  let isGone = false
  let animation: AnimationItem | undefined
  const start = async () => {
    const url = address.startsWith('assets/') ? assetUrl(address) : address
    const [player, animationData] = await Promise.all([
      // This build runs no code that a file brings along.
      import('lottie-web/build/player/lottie_light').then((module) => module.default),
      downloadFile(url).then(readMovie),
    ])
    if (isGone) return
    animation = player.loadAnimation({
      container: box,
      renderer: 'svg',
      animationData,
      autoplay: isSeen && !isStill,
      loop,
      rendererSettings: { preserveAspectRatio: 'xMidYMid meet' },
    })
    // As often as the movie was made for, and not with every frame of the screen.
    animation.setSubframe(false)
    if (isStill) animation.goToAndStop(animation.totalFrames / 2, true)
  }
  let hasStarted = false
  const leave = followSight(box, (isSeenNow) => {
    isSeen = isSeenNow
    if (isSeen && !hasStarted) start().catch((error) => isGone || onError(error))
    hasStarted ||= isSeen
    if (isStill) return
    if (isSeen) animation?.play()
    else animation?.pause()
  })
  return () => {
    isGone = true
    leave()
    animation?.destroy()
  }
}

async function readMovie(file: Blob): Promise<JsonMap> {
  const bytes = new Uint8Array(await file.arrayBuffer())
  const isPacked = bytes[0] === 0x50 && bytes[1] === 0x4b
  const data = isPacked ? await unpack(bytes) : JSON.parse(new TextDecoder().decode(bytes))
  if (!isMap(data) || !Array.isArray(data.layers) || readReal(data.fr) <= 0)
    throw new Error('no Lottie movie')
  return data
}

/** A ".lottie" file is an archive of a movie and its pictures. */
async function unpack(bytes: Uint8Array): Promise<JsonMap> {
  const { unzipSync, strFromU8 } = await import('fflate')
  const files = unzipSync(bytes)
  const name = Object.keys(files).find((path) => /^(animations|a)\/.+\.json$/.test(path)) ?? ''
  const movie = asMap(JSON.parse(strFromU8(files[name] ?? new Uint8Array())))
  const assets = asList(movie.assets).map((asset) => {
    const { p } = asMap(asset)
    const picture = Object.keys(files).find((path) => /^(images|i)\//.test(path) && path.endsWith(`/${p}`))
    if (!picture) return asset
    const type = picture.endsWith('.svg') ? 'svg+xml' : 'png'
    const content = btoa(strFromU8(files[picture]!, true))
    return { ...asMap(asset), u: '', p: `data:image/${type};base64,${content}`, e: 1 }
  })
  return { ...movie, assets }
}
