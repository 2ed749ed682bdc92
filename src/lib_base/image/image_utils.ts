import { openUrl } from '../../platform/files/browser_file_store'
import { loadNetworkImage, type NetworkImage } from '../../platform/image_cache/image_cache'
import { assetUrl, getImgPath } from '../util/asset_url'
import type { ImageSource } from '../util/image_source'

export const isHttp = (text: string): boolean => /^https?:\/\//.test(text)

export class ImageUtils {
  static readonly getImgPath = getImgPath

  /** What a text names: a web address, one of the app's files or assets, or a picture written out in it. */
  static resolveImageProvider(text: string): ImageSource | undefined {
    const address = text.trim()
    if (address.startsWith('data:image')) return fromData(address)
    if (address.startsWith('file://')) return { kind: 'file', path: address.slice(7) }
    if (address.startsWith('/')) return { kind: 'file', path: address }
    if (address.startsWith('assets/')) return { kind: 'asset', path: address }
    if (isHttp(address)) return { kind: 'network', url: address }
    return undefined
  }

  /** Fetches a picture that will soon be shown. */
  static async prefetch(text: string): Promise<void> {
    const source = ImageUtils.resolveImageProvider(text)
    if (!source) return
    const { src, release } = await ImageUtils.open(source)
    const image = new Image()
    image.onload = release
    image.onerror = release
    image.src = src
  }

  /** The address that an `<img>` shows the picture by. Release it when the view is gone. */
  static async open(source: ImageSource): Promise<NetworkImage> {
    switch (source.kind) {
      case 'network':
        return loadNetworkImage(source.url)
      case 'memory':
        return { src: source.address, release() {} }
      case 'asset':
        return { src: assetUrl(source.path), release() {} }
      case 'file': {
        const file = await openUrl(source.path)
        if (!file) throw new Error(`there is no file ${source.path}`)
        return file
      }
      case 'made': {
        const src = URL.createObjectURL(await source.make())
        return { src, release: () => URL.revokeObjectURL(src) }
      }
    }
  }
}

function fromData(address: string): ImageSource | undefined {
  const comma = address.indexOf(',')
  const encoded = address.slice(comma + 1)
  if (comma < 1 || encoded === '') return undefined
  try {
    atob(encoded)
    return { kind: 'memory', address }
  } catch {
    return undefined
  }
}
