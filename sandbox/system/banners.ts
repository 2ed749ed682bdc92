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
    imageUrl: '/media/banners/party-night-wide.webp',
    title: '',
    subtitle: '随机组队，五局三胜',
    actionUrl: '/activity/party-night',
    injectAppTokenCookie: true,
  },
  {
    id: 'leaderboard',
    position: 'MESSAGE',
    imageUrl: '/media/banners/leaderboard-wide.webp',
    title: '本周人气榜，看看谁在发光',
    subtitle: '',
    actionUrl: 'veltrano://home/leaderboard',
    injectAppTokenCookie: false,
  },
  {
    id: 'starlight',
    position: 'MESSAGE',
    imageUrl: '/media/banners/starlight-wide.webp',
    title: '',
    subtitle: '新版本中开场',
    // Only a later version of the app has the page.
    actionUrl: 'veltrano://festival/starlight',
    injectAppTokenCookie: false,
  },
  // A room shows only the first banner of this position.
  {
    id: 'party-night-room',
    position: 'LIVE_ROOM_FLOATING',
    imageUrl: '/media/banners/party-night-square.webp',
    title: '周六开黑夜',
    subtitle: '',
    actionUrl: '/activity/party-night',
    injectAppTokenCookie: true,
  },
  {
    id: 'leaderboard-room',
    position: 'LIVE_ROOM_FLOATING',
    imageUrl: '/media/banners/leaderboard-square.webp',
    title: '本周人气榜',
    subtitle: '',
    actionUrl: 'veltrano://home/leaderboard',
    injectAppTokenCookie: false,
  },
  {
    id: 'starlight-room',
    position: 'LIVE_ROOM_FLOATING',
    imageUrl: '/media/banners/starlight-square.webp',
    title: '星光音乐节',
    subtitle: '',
    actionUrl: 'veltrano://festival/starlight',
    injectAppTokenCookie: false,
  },
]

export class Banners {
  readonly stored

  constructor(sandbox: Sandbox) {
    this.stored = sandbox.world.value('banners', () => ({ items: initial }))
  }

  at(position: string): readonly Banner[] {
    return this.stored.value.items.filter((banner) => banner.position === position.toUpperCase())
  }
}
