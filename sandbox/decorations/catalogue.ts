import { sampleEntryBanners, sampleMounts } from '../effects/sample_effects'

export type DecorationType = 'AVATAR_FRAME' | 'CHAT_BUBBLE' | 'ENTRY_BANNER' | 'MOUNT'

interface PurchaseOption {
  readonly optionId: string
  readonly priceDiamonds: number
  /** 0 means for ever. */
  readonly durationDays: number
}

export interface Decoration {
  readonly id: string
  readonly type: DecorationType
  readonly name: string
  readonly options: readonly PurchaseOption[]
  /** Only who leads one of the home's boards can buy it, as these promise. */
  readonly isForLeader?: boolean
  /** Its pictures and effects, as the app reads them. */
  readonly look: Readonly<Record<string, unknown>>
}

/** What it costs for a week; a month and for ever are cheaper by the day. */
const prices = (week: number): readonly PurchaseOption[] => [
  { optionId: 'week', priceDiamonds: week, durationDays: 7 },
  { optionId: 'month', priceDiamonds: week * 3, durationDays: 30 },
  { optionId: 'forever', priceDiamonds: week * 10, durationDays: 0 },
]

const frame = (name: string, title: string, week: number, more: Partial<Decoration> = {}): Decoration => ({
  id: `frame-${name}`,
  type: 'AVATAR_FRAME',
  name: title,
  options: prices(week),
  look: { effectImageUrl: `/media/frames/${name}.webp` },
  ...more,
})

interface BubbleLook {
  readonly textColor: string
  /** The sticker that moves in each corner. */
  readonly stickers?: Readonly<Record<string, string>>
}

const bubble = (name: string, title: string, week: number, look: BubbleLook): Decoration => {
  const { textColor, stickers = {} } = look
  const corners = Object.entries(stickers).map(([corner, sticker]) => [
    `${corner}Url`,
    `/media/effects/sticker_${sticker}.webp`,
  ])
  return {
    id: `bubble-${name}`,
    type: 'CHAT_BUBBLE',
    name: title,
    options: prices(week),
    look: {
      previewImageUrl: `/media/bubbles/${name}-card.webp`,
      chatBubbleMaterialUrl: `/media/bubbles/${name}.webp`,
      textColor,
      cornerAnimation: corners.length > 0 ? { enabled: true, ...Object.fromEntries(corners) } : null,
    },
  }
}

type Banner = keyof typeof sampleEntryBanners
const banner = (name: Banner, title: string, week: number, textColor: string): Decoration => {
  const effect = sampleEntryBanners[name]
  return {
    id: `banner-${name}`,
    type: 'ENTRY_BANNER',
    name: title,
    options: prices(week),
    look: {
      previewImageUrl: effect.thumbnailUrl,
      cardPreviewUrl: effect.thumbnailUrl,
      effectImageUrl: effect.url,
      effectResource: effect,
      textColor,
    },
  }
}

type Mount = keyof typeof sampleMounts
const mount = (name: Mount, title: string, week: number): Decoration => {
  const effect = sampleMounts[name]
  return {
    id: `mount-${name}`,
    type: 'MOUNT',
    name: title,
    options: prices(week),
    look: { previewImageUrl: effect.thumbnailUrl, effectResource: effect },
  }
}

/** In the order of the mall's shelves. `scripts/pictures` and `scripts/effects` draw them. */
export const decorations: readonly Decoration[] = [
  frame('cat', '喵喵耳朵', 88),
  frame('sakura', '樱落枝头', 88),
  frame('berry', '草莓奶油', 88),
  frame('moon', '枕月而眠', 128),
  frame('neon', '霓虹玩家', 128),
  frame('ice', '冰晶羽冠', 188),
  frame('gold', '鎏金羽冠', 288),
  frame('wings', '天使之冕', 388),
  frame('flame', '赤焰游龙', 520, { isForLeader: true }),
  bubble('soda', '薄荷汽水', 66, { textColor: '#0F6B50' }),
  bubble('berry', '莓莓心动', 66, { textColor: '#9C2F54' }),
  bubble('cat', '喵星来信', 88, { textColor: '#8A4B12', stickers: { topLeft: 'cat' } }),
  bubble('starry', '星河入梦', 88, { textColor: '#FFFFFF', stickers: { topRight: 'star' } }),
  bubble('neon', '霓虹频道', 128, { textColor: '#E6FBFF' }),
  bubble('silk', '锦绣祥云', 128, { textColor: '#FFF3CF', stickers: { topLeft: 'lantern' } }),
  banner('rose', '玫瑰之约', 128, '#FFF3F7'),
  banner('whale', '鲸落星海', 128, '#F2FBFF'),
  banner('rocket', '一飞冲天', 188, '#FFF6DD'),
  banner('crown', '王者驾到', 288, '#FFF2B8'),
  mount('balloon', '云上热气球', 188),
  mount('saucer', '喵星飞碟', 288),
  mount('car', '霓虹超跑', 388),
  mount('whale', '星海之鲸', 520),
]
