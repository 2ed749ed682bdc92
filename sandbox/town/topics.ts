import type { Situation } from './words'

/** People speak of some things always, of others also while they work, and of the rest when there is time. */
const occasions = ['always', 'working', 'free'] as const
export type Occasion = (typeof occasions)[number]

/** What a text is about, by its words. Nobody understands everything. */
const topics: readonly (readonly [Occasion, Situation, RegExp])[] = [
  ['always', 'thanks', /谢|辛苦了/],
  ['always', 'goodnight', /(?<!哄睡)晚安|睡了/],
  ['always', 'goodbye', /拜拜|再见|下次[再聊见找来约]|先走了|先撤|先这样/],
  ['always', 'wishes', /快乐|恭喜|发财|祝你/],
  ['working', 'rude', /^滚|滚[开蛋]|垃圾|骗子|傻[逼叉瓜子]|有病|妈的/],
  ['working', 'refund', /退款|退钱|退单|退掉/],
  ['working', 'contact', /微信|扣扣|\bqq\b|\bvx\b|电话号|手机号|联系方式|见面|线下/i],
  ['working', 'sad', /心情|难[过受]|失恋|分手|伤心|想哭|累|压力|烦|孤[单独]|委屈|失眠|睡不着|不开心|郁闷|骂/],
  ['working', 'call', /语音(?!陪伴)|视频|打.{0,2}电话|通话|开麦|连麦(?!聊天)/],
  ['working', 'home', /哪里人|哪儿人|哪里的|哪个城市|坐标/],
  [
    'working',
    'praise',
    /^(?!.*[吗？?]$).*(666|牛[啊逼哇]|真棒|好[看听]|漂亮|可爱|帅|好厉害|喜欢你|爱你|[女男]朋友|宝贝)/,
  ],
  ['free', 'price', /多少[钱钻]|几钻|价|收费|怎么收|贵|便宜|优惠|打折|首单/],
  ['free', 'ordering', /下单|怎么约/],
  ['free', 'meal', /吃[了过]|吃饭|吃什么/],
  ['free', 'doing', /干嘛|干什么|干啥|做什么|忙什么/],
  ['free', 'skills', /会什么|会玩|玩什么|擅长|会哪些|什么技能/],
  ['free', 'myself', /介绍|你是谁|什么样的人/],
  [
    'free',
    'appointment',
    /今晚|明[天早晚]|后天|周[一二三四五六日末]|星期|礼拜|晚点|待会|等会|[\d两三四五六七八九十几]点|十一点/,
  ],
  ['free', 'time', /有空|什么时候|现在|接单|忙吗|在线吗/],
  [
    'free',
    'skill',
    /段位|带[我带飞]|上分|技术|厉害|[很太好]菜|菜鸟|新手|不会玩|开黑|[来打]一?[把局]|想玩|[双三四五]排/,
  ],
  ['free', 'company', /聊|说说话|陪|无聊/],
  [
    'free',
    'greeting',
    /[你您]好|哈[喽啰]|hello|\bhi\b|嗨|在[吗么]|在不在|人呢|不理我|[早中下晚][上午安]*好|^早安?$|认识|^喂/i,
  ],
  ['free', 'nod', /^([哈嘿呵嗯恩哦噢喔好行对是的呀吧啦啊了～~。！!，,… ]|h|ok|可以|没事|知道|收到)*$/i],
  ['free', 'puzzled', /^\P{Script=Han}*$/u],
  ['free', 'question', /[？?吗呢]$|男的|女的|什么|怎么|多少|几|谁|哪/],
]

const emoji = /\[[^[\]]{1,4}\]|\p{Extended_Pictographic}|\uFE0F/gu

export function topicOf(text: string, occasion: Occasion): Situation | undefined {
  const words = text.replace(emoji, '').trim()
  const isFitting = (other: Occasion) => occasions.indexOf(other) <= occasions.indexOf(occasion)
  return topics.find(([other, , pattern]) => isFitting(other) && pattern.test(words))?.[1]
}
