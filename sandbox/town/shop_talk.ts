import { type PublishedSkill, unitName } from '../companions/companions'
import type { Sandbox } from '../core/sandbox'
import { Orders } from '../orders/orders'
import { allSkills, type CatalogueSkill, findSkill, groupOf } from '../skills/catalogue'

export const skillName = (skillId: string): string => findSkill(skillId)?.name ?? ''

/** How an order begins, by the skill or else its group. Nobody here can speak. */
const beginnings: Readonly<Record<string, string>> = {
  mobile: '游戏名发我，我去加你',
  computer: '游戏名发我，我拉你进队',
  table: '规则熟吗？不熟我先讲一遍',
  talk: '先打字聊，今天想从哪儿说起？',
  sing: '嗓子还没开，先跟我说说你爱听什么歌',
  sleep: '躺好了吗？先跟我说说今天',
  wake: '几点叫你？时间发我',
  listen: '慢慢说，我都在听',
  film: '想看什么？你来挑',
  study: '今天的计划发我，我陪你',
  sport: '今天练什么？我跟你一起',
  language: '想练哪个话题？你先开个头',
}
export const beginningOf = (skillId: string): string =>
  beginnings[skillId] ?? beginnings[groupOf(skillId)?.id ?? ''] ?? ''

/** "云峡争锋钻石段位" */
export function boast({ skillId, published }: PublishedSkill): string {
  const level = findSkill(skillId)?.levels.find(({ id }) => id === published.levelId)
  const isRanked = ['mobile', 'computer'].includes(groupOf(skillId)?.id ?? '')
  return skillName(skillId) + (level && isRanked ? `${level.name}段位` : '找我就对了')
}

/** "云峡争锋19钻一局，第一次找我是9钻" */
export function tellPrice(sandbox: Sandbox, skill: PublishedSkill, buyerId: string): string {
  const { published, skillId, userId } = skill
  const [item] = published.serviceItems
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
