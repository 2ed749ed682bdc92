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

/** How companions go about it, by the group of their skill. */
export const usualManners: Readonly<Record<string, readonly string[]>> = {
  mobile: [
    '上分娱乐都听你的，手稳心态好，输了不甩锅，赢了一起截图。',
    '开局先对一遍思路，全程开麦陪着你，节奏快慢都跟着你来。',
  ],
  computer: [
    '设备和网络都稳，开麦清楚不吵人，新手老手都能玩得舒服。',
    '认真打或者随便玩都行，想练什么、想去哪儿，我都陪着你。',
  ],
  table: [
    '规则不熟也没关系，我会先讲一遍，玩的时候不催你、不抢话。',
    '气氛不够我来炒，想得久一点也不要紧，输赢都让你笑着下线。',
  ],
  voice: [
    '声音是真的，耐心也是真的，不想说话，我们就安静待一会儿。',
    '说好的时间一定准时到，不敷衍、不走神，这段时间只属于你。',
  ],
  daily: [
    '约好的时间我先到，一个人坚持不下来的事，两个人就容易多了。',
    '会提前问清你的计划，过程里互相提醒，结束后一起打个卡。',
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
