import { sampleEffects } from '../effects/sample_effects'

export interface Gift {
  readonly id: string
  readonly name: string
  readonly icon: string
  readonly priceDiamond: number
  /** "SPECIAL" ones fill the screen, "LIMITED" ones are rare as well. */
  readonly type: 'NORMAL' | 'SPECIAL' | 'LIMITED'
  readonly availableScenes: readonly string[]
  readonly animationResource?: { readonly url: string }
}

const iconOf = (id: string) => `/media/gifts/${id}.svg`

const gift = (id: string, name: string, priceDiamond: number, more: Partial<Gift> = {}): Gift => ({
  id,
  name,
  icon: iconOf(id),
  priceDiamond,
  type: 'NORMAL',
  availableScenes: ['OUTSIDE_ROOM', 'VOICE_ROOM'],
  ...more,
})

const special = (effect: { readonly url: string; readonly thumbnailUrl: string }) => ({
  type: 'SPECIAL' as const,
  icon: effect.thumbnailUrl,
  animationResource: effect,
})

/** The cheapest first. */
export const gifts: readonly Gift[] = [
  gift('heart', '小心心', 1, { animationResource: sampleEffects.heart }),
  gift('lollipop', '棒棒糖', 5),
  gift('tea', '奶茶', 10),
  gift('rose', '玫瑰', 19, special(sampleEffects.rose)),
  gift('bear', '抱抱熊', 52),
  gift('coin', '幸运币', 66, { animationResource: sampleEffects.coin }),
  gift('gamepad', '开黑手柄', 99, { availableScenes: ['OUTSIDE_ROOM'] }),
  gift('microphone', '金话筒', 99, { availableScenes: ['VOICE_ROOM'] }),
  gift('popper', '欢乐礼炮', 188, special(sampleEffects.confetti)),
  gift('fireworks', '漫天烟花', 520, { ...special(sampleEffects.fireworks), icon: iconOf('fireworks') }),
  gift('crown', '闪耀皇冠', 999, special(sampleEffects.crown)),
  gift('rocket', '登月火箭', 2999, special(sampleEffects.rocket)),
  gift('whale', '星海之鲸', 4888, { ...special(sampleEffects.whale), type: 'LIMITED' }),
]
