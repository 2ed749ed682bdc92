import { asMap, readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import type { Message } from '../im/message'
import type { Order, StepCode } from '../orders/order'
import { boast, skillMeant, skillName, tellPrice, tradeOf } from './shop_talk'
import { type Occasion, topicOf } from './topics'
import type { TownLife } from './town_life'
import type { Situation, Values } from './words'

interface Talk {
  readonly occasion: Occasion
  /** What their first and their next answer is about, unless they are asked for something else. */
  readonly usual: readonly [first: Situation, next: Situation]
}

const serving: Talk = { occasion: 'working', usual: ['beginning', 'serving'] }
const served: Talk = { occasion: 'free', usual: ['served', 'served'] }
const freely: Talk = { occasion: 'free', usual: ['other', 'leaving'] }

/** How a companion talks with a buyer after the latest step of their order. */
const talks: Readonly<Partial<Record<StepCode, Talk>>> = {
  PLACED: { occasion: 'always', usual: ['waiting', 'waiting'] },
  REFUSED: { occasion: 'always', usual: ['later', 'later'] },
  ACCEPTED: serving,
  CHOSEN: serving,
  COMPLETE_REQUESTED: served,
  COMPLETED: served,
  BUYER_REVIEWED: served,
  COMPANION_REVIEWED: served,
  REFUND_REQUESTED: { occasion: 'always', usual: ['refunding', 'refunding'] },
  REFUND_REJECTED: { occasion: 'always', usual: ['insisting', 'served'] },
  REFUNDED: { occasion: 'always', usual: ['refunded', 'refunded'] },
}

/** What isn't text. */
const kinds: Readonly<Record<string, Situation>> = {
  voice: 'recording',
  image: 'picture',
  gif: 'picture',
  'KQ:Gift': 'gift',
  'KQ:CallSummary': 'call',
  'KQ:SysNotify': 'invitation',
}
export const kindOf = ({ content }: Message): Situation | undefined =>
  kinds[String(content.messageIdentifier ?? content.messageType)]

/** Who asks these, and names a skill, wants to know about that. */
const openQuestions: readonly (Situation | undefined)[] = [
  'skills',
  'company',
  'greeting',
  'question',
  undefined,
]
/** Before they leave it at that, people say so, unless there is more to say. */
const idleTalk: readonly (Situation | undefined)[] = ['question', 'puzzled', undefined]

/** What a message is about, and what there is to say of it: after some answers already, and with the order between the two. */
export function understand(
  { sandbox }: TownLife,
  message: Message,
  answers: number,
  order: Order | undefined,
): { readonly situation: Situation; readonly values: Values } {
  const { from, to, content } = message
  const { city = '', introduction: motto = '' } = sandbox.service(Accounts).find(to) ?? {}
  const text = String(content.text ?? '')
  const own = sandbox.service(Companions).publishedSkillsOf(to)
  const meant = skillMeant(text, own)
  const skill = own.find(({ skillId }) => skillId === meant) ?? own[0]

  const { begun, going } = tradeOf(order?.skillId ?? '')
  const step = order?.steps.at(-1)
  const talk = (step && talks[step.code]) ?? freely
  const topic = city && text.includes(city) ? 'home' : topicOf(text, talk.occasion)
  const isLast = answers > 0
  const situationOf = (): Situation => {
    if (talk.occasion === 'free' && meant) {
      if (meant !== skill?.skillId) return 'otherSkill'
      if (openQuestions.includes(topic)) return 'skill'
    }
    if (talk === freely && isLast && idleTalk.includes(topic)) return 'leaving'
    return topic ?? talk.usual[isLast ? 1 : 0]
  }
  return {
    situation: kindOf(message) ?? situationOf(),
    values: {
      city,
      motto,
      gift: readText(asMap(content.fields).giftName),
      wanted: skillName(meant ?? ''),
      skill: skillName(skill?.skillId ?? ''),
      skills: own
        .slice(0, 3)
        .map(({ skillId }) => skillName(skillId))
        .join('、'),
      about: skill ? boast(skill) : '',
      price: skill ? tellPrice(sandbox, skill, from) : '',
      begun,
      going,
    },
  }
}
