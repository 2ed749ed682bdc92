import { cheapestItem, type PublishedSkill, unitName } from '../companions/companions'
import type { Sandbox } from '../core/sandbox'
import { Orders } from '../orders/orders'
import { allSkills, type CatalogueSkill, findSkill, groupOf } from '../skills/catalogue'

export const skillName = (skillId: string): string => findSkill(skillId)?.name ?? ''

interface Trade {
  /** What a companion asks at the beginning; nobody here can speak. */
  readonly begin: string
  /** Fits whatever the buyer answers. */
  readonly begun: string
  /** Fits whatever they say later. */
  readonly going: string
  /** What speaks for a companion, and for another one. */
  readonly offers: readonly [string, string]
}

const talk: Trade = {
  begin: '先打字聊，今天想从哪儿说起？',
  begun: '你慢慢说',
  going: '后来怎么样了',
  offers: ['想聊什么都行', '冷场算我的'],
}

/** How people talk while they work, by the skill or else its group. */
const trades: Readonly<Record<string, Trade>> = {
  mobile: {
    begin: '游戏名发我，我去加你',
    begun: '这就来加你',
    going: '跟着你走',
    offers: ['输了算我的', '赢了一起截图'],
  },
  computer: {
    begin: '游戏名发我，我拉你进队',
    begun: '这就拉你进队',
    going: '听你指挥',
    offers: ['设备网络都稳', '缺什么位置我补什么'],
  },
  table: {
    begin: '规则熟吗？不熟我先讲一遍',
    begun: '那我们边玩边说',
    going: '不着急，想好了再出',
    offers: ['规则不熟我来讲', '想多久都不催你'],
  },
  talk,
  sing: {
    begin: '嗓子还没开，先跟我说说你爱听什么歌',
    begun: '我先找找调',
    going: '还想听什么一起报上来',
    offers: ['点歌不限曲风', '跑调给你听也行'],
  },
  sleep: {
    begin: '躺好了吗？先跟我说说今天',
    begun: '不急，困了就睡',
    going: '眼睛闭上歇会儿',
    offers: ['陪到你睡着为止', '今晚的故事准备好了'],
  },
  wake: {
    begin: '几点叫你？时间发我',
    begun: '记下了',
    going: '都记着呢',
    offers: ['赖床也不会放过你', '叫不醒不收工'],
  },
  listen: {
    begin: '慢慢说，我都在听',
    begun: '你接着说',
    going: '说出来会好受些',
    offers: ['你说的话我都认真听', '不评判，只听你说'],
  },
  film: {
    begin: '想看什么？你来挑',
    begun: '零食备好，马上开场',
    going: '看着呢，不剧透',
    offers: ['陪你吐槽，不剧透', '片单我有一大把'],
  },
  study: {
    begin: '今天的计划发我，我陪你',
    begun: '那就开始计时',
    going: '加油，我也在学',
    offers: ['盯着你也盯着我自己', '谁先摸鱼谁是小狗'],
  },
  sport: {
    begin: '今天练什么？我跟你一起',
    begun: '先热热身',
    going: '慢慢来，注意呼吸',
    offers: ['一个都不许偷懒', '先从你能做到的开始'],
  },
  language: {
    begin: '想练哪个话题？你先开个头',
    begun: '说错了我帮你改',
    going: '放开说，别怕错',
    offers: ['不怕你说错', '从最简单的聊起'],
  },
}
export const tradeOf = (skillId: string): Trade =>
  trades[skillId] ?? trades[groupOf(skillId)?.id ?? ''] ?? talk

/** "云峡争锋钻石段位" */
export function boast({ skillId, published }: PublishedSkill): string {
  const level = findSkill(skillId)?.levels.find(({ id }) => id === published.levelId)
  const isRanked = ['mobile', 'computer'].includes(groupOf(skillId)?.id ?? '')
  return skillName(skillId) + (level && isRanked ? `${level.name}段位` : '找我就对了')
}

/** "云峡争锋19钻一局，第一次找我是9钻" */
export function tellPrice(sandbox: Sandbox, skill: PublishedSkill, buyerId: string): string {
  const { published, skillId, userId } = skill
  const item = cheapestItem(published)
  if (!item) return skillName(skillId)
  const unit = unitName(item)
  const price = `${skillName(skillId)}${item.unitPrice}钻${unit.startsWith('半') ? '' : '一'}${unit}`
  const isOffered = published.firstOrderDiscount > 0 && sandbox.service(Orders).isFirst(buyerId, userId)
  return isOffered
    ? `${price}，第一次找我是${Math.max(0, item.unitPrice - published.firstOrderDiscount)}钻`
    : price
}

/** The skill that somebody asks a companion about, by its id. People shorten the names of games. */
export function skillMeant(text: string, own: readonly PublishedSkill[]): string | undefined {
  const isNamed = ({ id, name }: CatalogueSkill) => text.includes(isGame(id) ? name.slice(0, 2) : name)
  const isHinted = ({ keywords }: CatalogueSkill) => keywords.some((word) => text.includes(word))
  const ownSkills = own.flatMap(({ skillId }) => findSkill(skillId) ?? [])
  return (ownSkills.find(isNamed) ?? allSkills.find(isNamed) ?? ownSkills.find(isHinted))?.id
}

const isGame = (skillId: string) => ['mobile', 'computer', 'table'].includes(groupOf(skillId)?.id ?? '')
