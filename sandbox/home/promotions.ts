interface Promotion {
  readonly id: string
  readonly type: 'BANNER' | 'ACTIVITY'
  /** Where in the feed it stands. */
  readonly place: number
  readonly content: object
}

const posters = (name: string, count: number) =>
  Array.from({ length: count }, (_, at) => ({ imageUrl: `/media/posters/${name}-${at + 1}.webp` }))

export const promotions: readonly Promotion[] = [
  {
    id: 'party-night',
    type: 'BANNER',
    place: 1,
    content: {
      title: '周六开黑夜',
      actionUrl: '/activity/party-night',
      injectAppTokenCookie: true,
      slides: posters('party-night', 3),
    },
  },
  {
    id: 'confession-wall',
    type: 'ACTIVITY',
    place: 6,
    content: {
      title: '告白墙',
      entryType: 'confession_wall',
      imageUrl: '/media/posters/confession-wall.webp',
      actionUrl: '/activity/confession-wall',
      injectAppTokenCookie: true,
    },
  },
  {
    id: 'all-skills',
    type: 'ACTIVITY',
    place: 23,
    content: {
      title: '萌新陪玩师',
      entryType: 'newcomers',
      imageUrl: '/media/posters/newcomers.webp',
      actionUrl: 'veltrano://home/all-skills',
    },
  },
  {
    id: 'device-check',
    type: 'BANNER',
    place: 44,
    content: {
      title: '开黑设备检测',
      actionUrl: '/activity/device-check',
      slides: posters('device-check', 2),
    },
  },
]
