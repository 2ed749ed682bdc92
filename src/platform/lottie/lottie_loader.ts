import { assetUrl } from '../../lib_base/util/asset_url'
import { asList, asMap, isMap, type JsonMap, readReal } from '../../lib_base/util/record_reader'
import { downloadFile } from '../http/download_file'
import { prefersReducedMotion } from '../motion/reduced_motion'

export interface LottieMovie {
  /** Plays in an element, which sizes it. */
  play(box: Element, options: { readonly loop: boolean }): LottiePlayback
}

export interface LottiePlayback {
  readonly setPaused: (isPaused: boolean) => void
  /** Takes the picture away too. */
  readonly end: () => void
}

/** Brings the movie and, the first time, its player. Throws for a file that is no movie. */
export async function loadLottie(address: string): Promise<LottieMovie> {
  const url = address.startsWith('assets/') ? assetUrl(address) : address
  const [player, data] = await Promise.all([
    // This build runs no code that a file brings along.
    import('lottie-web/build/player/lottie_light').then((module) => module.default),
    downloadFile(url).then(readMovie),
  ])
  return {
    play(box, { loop }) {
      const isStill = prefersReducedMotion()
      const animation = player.loadAnimation({
        container: box,
        renderer: 'svg',
        // The player writes into what it is given.
        animationData: structuredClone(data),
        autoplay: !isStill,
        loop,
        rendererSettings: { preserveAspectRatio: 'xMidYMid meet' },
      })
      if (isStill) animation.goToAndStop(animation.totalFrames / 2, true)
      return {
        setPaused(isPaused) {
          if (isStill) return
          if (isPaused) animation.pause()
          else animation.play()
        },
        end: () => animation.destroy(),
      }
    },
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
