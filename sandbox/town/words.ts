import { Dice } from '../core/dice'
import type { Manner } from './manners'

type Words = Readonly<Record<Manner, readonly string[]>>

/** What people say to each other, by what it is about and by how they talk. */
const words = {
  greeting: {
    sweet: ['在呀～今天想玩点什么？', '哈喽，刚上线就看到你，好巧～', '你好呀～是来找我玩的吗？'],
    gentle: ['在的，你好呀。今天过得怎么样？', '你好，我在。想说说话，还是想玩点什么？', '嗨，在呢，不忙。'],
    brief: ['在，想玩什么？', '在的，你说。', '嗯，在。'],
    funny: ['在在在，刚把外卖放下，你说', '来了来了，今天你点菜：想玩啥？', '哟，稀客！请坐请坐'],
  },
  doing: {
    sweet: ['刚打完一把，正在发呆～你呢？', '在想等下吃什么，你吃了吗～'],
    gentle: ['刚泡了杯茶，歇一会儿。你呢？', '没忙什么，在听歌。'],
    brief: ['刚打完一把，歇会儿。', '没忙，在等单。'],
    funny: ['在跟外卖小哥比谁更能等', '刚输了一把，正在假装没事'],
  },
  home: {
    sweet: ['我在{city}呀，你呢～'],
    gentle: ['我在{city}，住了好些年了。你呢？'],
    brief: ['{city}。你呢？'],
    funny: ['{city}的，来玩记得喊我带路'],
  },
  price: {
    sweet: ['{price}～想玩的话直接下单，我马上来', '{price}，玩得不开心你找我算账～'],
    gentle: [
      '{price}。不着急，先看看我的主页，觉得合适再来。',
      '{price}。可以先少下一点试试，觉得舒服再继续。',
    ],
    brief: ['{price}，主页直接下单就行。', '{price}。'],
    funny: ['{price}，段子免费送', '{price}，童叟无欺，逗你笑不另收费'],
  },
  myself: {
    sweet: ['{motto}～你平时玩什么呀？', '{motto}～要不要试试？'],
    gentle: ['{motto}。你呢，平时喜欢做什么？', '{motto}。想试试的话，我陪你。'],
    brief: ['{motto}。', '{motto}。想来就下单。'],
    funny: ['{motto}，就这么朴实无华', '{motto}，如假包换'],
  },
  skill: {
    sweet: ['{about}～一起嘛，我不会嫌你的', '{about}，想怎么来都听你的～'],
    gentle: ['{about}。第一次也没关系，我会先问清楚你喜欢什么样的。', '{about}，节奏跟着你走就好。'],
    brief: ['{about}，放心。', '{about}。什么时候来？'],
    funny: ['{about}，别的不敢说，气氛肯定到位', '{about}，不灵你来骂我'],
  },
  otherSkill: {
    sweet: ['{wanted}我不太会呜……{skill}可以吗？'],
    gentle: ['{wanted}我不太熟，怕耽误你。{skill}的话我可以。'],
    brief: ['{wanted}我不接，{skill}可以。'],
    funny: ['{wanted}啊？我去了只会拖你后腿，{skill}倒是可以'],
  },
  time: {
    sweet: ['现在就有空呀，你下单我马上来～'],
    gentle: ['这会儿正好有空，你方便的时候叫我。'],
    brief: ['现在就可以。'],
    funny: ['有空有空，就等你一句话'],
  },
  thanks: {
    sweet: ['不客气呀～'],
    gentle: ['别客气，你开心就好。'],
    brief: ['客气了。'],
    funny: ['跟我还客气啥'],
  },
  goodbye: {
    sweet: ['好呀，下次见～'],
    gentle: ['好，照顾好自己，下次再聊。'],
    brief: ['好，下次见。'],
    funny: ['慢走啊，想我了随时回来'],
  },
  gift: {
    sweet: ['哇，收到{gift}了，谢谢你！能开心一整天～'],
    gentle: ['收到{gift}了，谢谢你，心里暖暖的。'],
    brief: ['{gift}收到了，谢谢。'],
    funny: ['{gift}！我先截个图留念，谢谢老板'],
  },
  recording: {
    sweet: ['收到啦～我这边有点吵，等下好好听'],
    gentle: ['收到了，等安静一点我再好好听。'],
    brief: ['收到，等会儿听。'],
    funny: ['收到！等我找个没人的地方慢慢听'],
  },
  picture: {
    sweet: ['收到啦～等我忙完这一下好好看'],
    gentle: ['收到了，我慢慢看。'],
    brief: ['看到了。'],
    funny: ['收到！放大看看，别急'],
  },
  call: {
    sweet: ['现在不方便接呜，打字跟我说好不好～'],
    gentle: ['我这边有点吵，接不了电话。打字说吧，我在看。'],
    brief: ['现在不方便接，打字说吧。'],
    funny: ['室友在睡觉，我一开口就得挨打，打字说打字说'],
  },
  invitation: {
    sweet: ['呜，这会儿走不开，你们先玩～'],
    gentle: ['谢谢你叫我，这会儿走不开，你们玩得开心。'],
    brief: ['这会儿走不开，你们玩。'],
    funny: ['分身乏术啊，你们先嗨'],
  },
  other: {
    sweet: ['嗯嗯，我在，你接着说～'],
    gentle: ['嗯，我在看，你慢慢说。'],
    brief: ['嗯，你接着说。'],
    funny: ['等我把瓜子放下。好了，你接着说'],
  },
  leaving: {
    sweet: ['我得先去忙啦，想玩就直接下单，我看到就来～'],
    gentle: ['我先忙一会儿。想找我的话直接下单，我都看得到。'],
    brief: ['先忙了，需要我就直接下单。'],
    funny: ['得开工了，想我就下单，随叫随到'],
  },

  // About an order
  waiting: {
    sweet: ['看到你的单啦，马上就来～'],
    gentle: ['看到你的订单了，稍等我一下。'],
    brief: ['看到单了，马上。'],
    funny: ['单子看到了，正在火速赶来'],
  },
  accepted: {
    sweet: ['接到你的单啦～{begin}', '来啦来啦～{begin}'],
    gentle: ['单子接好了，谢谢你来找我。{begin}', '我来了，你先坐。{begin}'],
    brief: ['接了。{begin}', '来了。{begin}'],
    funny: ['接单成功，今天的快乐我包了！{begin}', '你的专属搭子已上线！{begin}'],
  },
  refused: {
    sweet: ['呜呜对不起，{reason}……钻石已经退给你啦'],
    gentle: ['不好意思，{reason}。钻石已经退回给你，下次一定。'],
    brief: ['抱歉，{reason}。钻石退回了。'],
    funny: ['对不住对不住，{reason}，这单先欠着'],
  },
  later: {
    sweet: ['再晚一点点就好，到时候你来找我～'],
    gentle: ['过一会儿就好，你晚点再来，我等你。'],
    brief: ['晚点再来。'],
    funny: ['容我缓缓，晚点再战'],
  },
  beginning: {
    sweet: ['收到～这就来！', '好嘞，等我一下下～'],
    gentle: ['好，这就来，不着急。', '收到了，我们慢慢来。'],
    brief: ['收到，来了。', '好，马上。'],
    funny: ['收到！马上就位', '得嘞，这就来会会你'],
  },
  serving: {
    sweet: ['嗯嗯，都听你的～'],
    gentle: ['嗯，按你的节奏来，有想法随时说。'],
    brief: ['好，听你的。'],
    funny: ['跟紧我，别走丢'],
  },
  finished: {
    sweet: [
      '今天就到这儿啦，跟你一起好开心～订单点一下确认完成就好',
      '时间到啦，有点舍不得……记得点确认完成哦～',
    ],
    gentle: [
      '时间过得真快，谢谢你来找我。订单确认完成就好，下次再来。',
      '今天就先到这里吧，和你待着很舒服。方便的时候确认一下订单。',
    ],
    brief: ['这单完成了，确认一下就行。', '到点了，辛苦确认一下订单。'],
    funny: ['收工！记得点确认完成，不然我的盒饭就没了', '本场演出到此结束，出口处请点确认完成'],
  },
  served: {
    sweet: ['今天好开心！下次还找我好不好～'],
    gentle: ['和你一起很舒服，有空再来。'],
    brief: ['合作愉快，下次再约。'],
    funny: ['意犹未尽啊，下次接着来'],
  },

  // For others to read
  bid: {
    sweet: ['我我我！{skill}我可以，选我嘛～', '看到你的约单就来啦～{skill}交给我'],
    gentle: ['{skill}交给我吧，不催不赶，按你喜欢的来。', '{about}。第一次也没关系，我会照顾好你。'],
    brief: ['{about}，现在就能开始。', '{skill}，随时。'],
    funny: ['缺人？这不就来了！{about}', '{skill}加气氛，一份价钱两份快乐'],
  },
  review: {
    sweet: ['超好相处的，下次还想一起～', '说话好有意思，时间一下就过去了～'],
    gentle: ['说话很温柔，相处起来很舒服。', '很会体谅人，期待下次再见。'],
    brief: ['好沟通，准时。', '配合得很好。'],
    funny: ['笑点和我一样低，欢迎常来', '人间快乐源泉，下次换我请你笑'],
  },
  welcome: {
    sweet: ['欢迎{name}～随便坐呀', '{name}来啦～快坐快坐'],
    gentle: ['欢迎{name}，先听会儿也没关系', '{name}来了，不用拘束，随意就好'],
    brief: ['欢迎{name}', '{name}来了，坐'],
    funny: ['欢迎{name}！瓜子饮料自取', '{name}驾到，掌声在哪里'],
  },
} satisfies Readonly<Record<string, Words>>

export type Situation = keyof typeof words

/** The number of a line that goes with something. */
export const numberFor = (...ids: readonly string[]): number => Dice.for(...ids).roll(0, 11)

export function lineFor(
  situation: Situation,
  manner: Manner,
  number: number,
  values: Readonly<Record<string, string>>,
): string {
  const lines: readonly string[] = words[situation][manner]
  const line = lines[number % lines.length] ?? ''
  return line.replace(/\{(\w+)\}/g, (_, name: string) => values[name] ?? '')
}
