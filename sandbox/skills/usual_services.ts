import { priceTiers } from './price_tiers'

/** What companions do, by the group of their skill; each is dearer than the one before. */
export const usualServices: Readonly<
  Record<string, readonly (readonly [name: string, description: string])[]>
> = {
  mobile: [
    ['轻松开黑', '不计输赢，全程开麦，开心最重要。'],
    ['认真上分', '按你的位置配合，赢下来才算数。'],
    ['一对一教学', '边打边讲，结束后给你一份小结。'],
  ],
  computer: [
    ['随便玩玩', '缺人就喊我，节奏跟着你走。'],
    ['全力以赴', '报点、指挥、补位都交给我。'],
    ['新手带教', '从设置讲起，听不懂可以一直问。'],
  ],
  table: [
    ['陪玩一局', '规则不熟没关系，开局前先讲一遍。'],
    ['组局带新', '我来叫齐人，你只管入座。'],
  ],
  voice: [
    ['语音陪伴', '想说就说，不想说我们就安静待着。'],
    ['专属时段', '提前约好时间，到点我来找你。'],
  ],
  daily: [
    ['结伴同行', '到点提醒，互相打卡。'],
    ['全程陪伴', '按你的计划来，中途不掉队。'],
  ],
}

/** What each unit costs, from and to. */
const ranges: Readonly<Record<string, readonly [number, number]>> = {
  局: [12, 39],
  小时: [39, 99],
  半小时: [25, 69],
  场: [59, 129],
  首: [9, 29],
  次: [6, 19],
}

/** The prices that are usual for a unit. */
export function usualTiers(unit: string) {
  const [least, most] = ranges[unit] ?? [20, 60]
  return priceTiers.filter(({ diamonds }) => diamonds >= least && diamonds <= most)
}
