import { asMap, readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import type { Message } from '../im/message'
import type { StepCode } from '../orders/order'
import { boast, skillMeant, skillName, tellPrice } from './shop_talk'
import type { TownLife } from './town_life'
import type { Situation } from './words'

const served: readonly Situation[] = ['served', 'leaving']

/** What the first message after a step of an order is about, and the next, unless they ask for something. */
export const talkAfter: Readonly<Partial<Record<StepCode, readonly Situation[]>>> = {
  PLACED: ['waiting'],
  ACCEPTED: ['beginning', 'serving'],
  CHOSEN: ['beginning', 'serving'],
  REFUSED: ['later'],
  COMPLETE_REQUESTED: served,
  COMPLETED: served,
  BUYER_REVIEWED: served,
  COMPANION_REVIEWED: served,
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

const topics: readonly (readonly [Situation, RegExp])[] = [
  ['thanks', /谢|辛苦了/],
  ['goodbye', /晚安|拜拜|再见|下次[再见聊]|先走了|睡了/],
  ['price', /多少钱|多少钻|几钻|价|收费|怎么收|贵|便宜|优惠|打折|首单/],
  ['time', /有空|几点|什么时候|现在能|今晚|接单|忙吗|在线吗/],
  ['doing', /干嘛|干什么|干啥|做什么|忙什么|吃了吗|吃饭了/],
  ['home', /哪里人|哪儿人|哪个城市|你在哪|坐标/],
  ['myself', /会什么|会玩|玩什么|擅长|段位|带我|带飞|上分|技术|厉害|陪我|介绍/],
  ['greeting', /你好|您好|哈喽|哈啰|hello|\bhi\b|嗨|在吗|在不在|^早|晚上好|认识|^喂/i],
]

/** What somebody's message is about, and what there is to say of it. Nobody understands everything. */
export function understand(
  { sandbox }: TownLife,
  { from, to, content }: Message,
  usual: Situation | undefined,
) {
  const { city = '', introduction: motto = '' } = sandbox.service(Accounts).find(to) ?? {}
  const text = String(content.text ?? '')
  const own = sandbox.service(Companions).publishedSkillsOf(to)
  const meant = skillMeant(text, own)
  const skill = own.find(({ skillId }) => skillId === meant) ?? own[0]
  return {
    situation:
      kinds[String(content.messageIdentifier ?? content.messageType)] ??
      situationOf(text, usual, meant && (meant === skill?.skillId ? 'skill' : 'otherSkill')),
    values: {
      city,
      motto,
      gift: readText(asMap(content.fields).giftName),
      wanted: skillName(meant ?? ''),
      skill: skillName(skill?.skillId ?? ''),
      about: skill ? boast(skill) : '',
      price: skill ? tellPrice(sandbox, skill, from) : '',
    },
  }
}

function situationOf(
  text: string,
  usual: Situation | undefined,
  named: 'skill' | 'otherSkill' | '' | undefined,
): Situation {
  const topic = topics.find(([, words]) => words.test(text))?.[0]
  if (topic === 'thanks' || topic === 'goodbye') return topic
  // While an order is under way, it is all about that.
  if (usual && !served.includes(usual)) return usual
  if (named && (named === 'otherSkill' || !topic || topic === 'myself' || topic === 'greeting')) return named
  return topic && !(usual && topic === 'greeting') ? topic : (usual ?? 'other')
}
