import type { Sandbox } from '../core/sandbox'

interface Banner {
  readonly id: string
  readonly position: string
  readonly imageUrl: string
  readonly title: string
  readonly subtitle: string
  readonly actionUrl: string
  /** The page that it opens may know who is signed in. */
  readonly injectAppTokenCookie: boolean
}

const initial: readonly Banner[] = [
  {
    id: 'party-night',
    position: 'MESSAGE',
    imageUrl: '/media/banners/party-night-wide.svg',
    title: '周六开黑夜',
    subtitle: '随机组队，五局三胜',
    actionUrl: '/activity/party-night',
    injectAppTokenCookie: true,
  },
  {
    id: 'device-check',
    position: 'MESSAGE',
    imageUrl: '/media/banners/device-check-wide.svg',
    title: '开黑设备检测',
    subtitle: '上麦之前，先试试声音',
    actionUrl: '/activity/device-check',
    injectAppTokenCookie: false,
  },
  {
    id: 'party-night-room',
    position: 'LIVE_ROOM_FLOATING',
    imageUrl: '/media/banners/party-night-square.svg',
    title: '周六开黑夜',
    subtitle: '',
    actionUrl: '/activity/party-night',
    injectAppTokenCookie: true,
  },
]

export class Banners {
  readonly slice

  constructor(sandbox: Sandbox) {
    this.slice = sandbox.world.slice('banners', () => ({ items: initial }))
  }

  at(position: string): readonly Banner[] {
    return this.slice.data.items.filter((banner) => banner.position === position.toUpperCase())
  }
}

const pictures: Readonly<Record<string, { title: string; hint: string; colours: string; figure: string }>> = {
  'party-night': {
    title: '周六开黑夜',
    hint: '随机组队 · 五局三胜',
    colours: '#5b4bdb #b05cf0',
    figure:
      '<path d="M-34-14h68q16 0 20 26 3 22-10 22-9 0-20-14h-48q-11 14-20 14-13 0-10-22 4-26 20-26z" fill="#fff"/><path d="M-28 4h16M-20-4v16" stroke="#7a4fe0" stroke-width="6" stroke-linecap="round"/><g fill="#7a4fe0"><circle cx="18" cy="8" r="4.5"/><circle cx="28" cy="-1" r="4.5"/></g>',
  },
  'device-check': {
    title: '开黑设备检测',
    hint: '上麦之前，先试试声音',
    colours: '#12b886 #6fdc4a',
    figure:
      '<rect x="-13" y="-38" width="26" height="46" rx="13" fill="#fff"/><path d="M-24-8a24 24 0 0 0 48 0M0 18v14M-13 32h26" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round"/>',
  },
}

/** The picture of a banner: wide for lists, square for a corner of a voice room. */
export function bannerPicture(name: string): string | undefined {
  const [, key = '', shape] = /^(.+)-(wide|square)$/.exec(name) ?? []
  const picture = Object.hasOwn(pictures, key) ? pictures[key] : undefined
  if (!picture) return undefined
  const { title, hint, colours, figure } = picture
  const [from, to] = colours.split(' ')
  const [width, height] = shape === 'wide' ? [686, 184] : [240, 240]
  const text = 'font-family="PingFang SC, Noto Sans CJK SC, Microsoft YaHei, sans-serif" fill="#fff"'
  const content =
    shape === 'wide'
      ? `<text x="40" y="86" font-size="40" font-weight="700" ${text}>${title}</text><text x="40" y="132" font-size="24" opacity=".85" ${text}>${hint}</text><g transform="translate(572 92) scale(1.5)">${figure}</g>`
      : `<g transform="translate(120 96) scale(1.600)">${figure}</g><text x="120" y="206" font-size="32" font-weight="700" text-anchor="middle" ${text}>${title}</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<defs><linearGradient id="g"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
<rect width="${width}" height="${height}" fill="url(#g)"/>
<g fill="#fff" opacity=".1"><circle cx="${width * 0.78}" cy="${height}" r="${height * 0.6}"/><circle cx="${width * 0.95}" cy="10" r="${height * 0.35}"/></g>
${content}</svg>`
}
