/*
 * Builds sample messages of many kinds: texts, pictures, voice, gifts, calls, orders, notices and
 * some still sending or failed. The small builders make only the content, and message() adds the
 * identity, the side and the time. It does so from a counter and a clock shared by the whole
 * module, so the order in which messages are made decides their ids and times. The history is
 * built first, then the clock is set back for the notices, and sampleText goes on from wherever
 * both stand.
 */
import type { ImMessage } from '../../platform/im/im_message'

/**
 * Read when the module loads, so it needs a `location` at that moment.
 */
export const media = `${location.origin}/media`

const minute = 60_000
const day = 24 * 60 * minute
/**
 * Counts the messages made so far. It gives the unique ids and also picks the words in sampleText.
 */
let number = 0
/** Messages are made in the order of their times; the last is from now. */
let at = Date.now() - 2 * day

/**
 * Moves the clock on by `after`, 12 seconds unless told otherwise, but never past the present.
 * Content is spread last, so its fields win over the common ones.
 */
const message = (content: object, { isOwn = false, after = 0.2 * minute } = {}): ImMessage => {
  number++
  at = Math.min(Date.now(), at + after)
  const common = {
    conversationType: 'private',
    targetId: 'ann',
    messageUId: `sample-${number}`,
    sentTime: at,
  }
  const side = isOwn
    ? { direction: 'send', senderUserId: 'me' }
    : { direction: 'receive', senderUserId: 'ann' }
  return { ...common, ...side, ...content } as ImMessage
}
const peer = (content: object, after?: number) => message(content, { after })
const own = (content: object, after?: number) => message(content, { isOwn: true, after })

const text = (words: string) => ({ messageType: 'text', text: words })
const picture = (path: string, width?: number, height?: number) => ({
  messageType: 'image',
  remote: `${media}/${path}`,
  thumbnailWidth: width,
  thumbnailHeight: height,
})
const voice = (duration: number) => ({ messageType: 'voice', duration })
const custom = (name: string, fields: object) => ({
  messageType: 'nativeCustom',
  messageIdentifier: `KQ:${name}`,
  fields,
})
/**
 * The arguments are evaluated before message() counts up, so the call inside `sample-22` has the
 * id `call-21`.
 */
const call = (outcome: string, fields: object = {}) =>
  custom('CallSummary', { callId: `call-${number}`, outcome, ...fields })
/**
 * An empty icon stays an empty string and does not become an address without a file name.
 */
const gift = (giftName: string, giftCount: number, totalPriceDiamond: number, icon: string) =>
  custom('Gift', {
    giftName,
    giftCount,
    totalPriceDiamond,
    giftIcon: icon && `${media}/effects/${icon}.webp`,
  })

const long =
  '今晚八点开黑，一起来吗？我这边两个人，还差一个打野一个辅助。上次那局打得太开心了，最后一波团战你绕后那一下我能吹一年！带上好心情就行，输赢无所谓，打完一起去听歌房唱两首。不见不散！'
/** As large as a thumbnail that comes with a message, and wider than high. */
const wide = 'data:image/gif;base64,R0lGODlhBAABAIABAJ7R9v///yH5BAEKAAEALAAAAAAEAAEAAAICBAoAOw=='

const words = ['在吗', '来了来了', '今晚开黑吗', '好呀，老时间', '哈哈哈哈', '等我吃个饭', long.slice(0, 46)]
/**
 * Takes the words by the count before this message, so calls in a row go round the seven entries
 * and begin again.
 */
export const sampleText = (isOwn: boolean): ImMessage =>
  message(text(words[number % words.length]!), { isOwn })

const order = '{"bizType":"ORDER_STATUS","serviceOrderId":"1"}'

export const history: readonly ImMessage[] = [
  peer(text('在吗')),
  own(text('在！[微笑]')),
  peer(text(long)),
  own(text(long.slice(0, 60))),
  peer(text('[龇牙][龇牙][玫瑰]')),
  own(text('好'), day),
  peer(text('看看这个 https://example.com/a/very/long/address/without/any/blank?and=a&long=query')),
  peer(picture('portraits/3-1.webp', 640, 853)),
  own(picture('posts/4.webp', 640, 480)),
  peer(picture('themes/night.webp')),
  own(picture('banners/party-night-wide.webp', 1029, 200)),
  peer(picture('posts/5.webp', 200, 1600)),
  peer({ ...picture('posts/6.webp'), thumbnailBase64: wide }),
  own(picture('posts/gone.webp', 640, 640)),
  peer({ messageType: 'gif', remote: `${media}/effects/coin.gif` }),
  peer(voice(3), 10 * minute),
  own(voice(58)),
  own(voice(0)),
  peer(gift('玫瑰', 1, 10, 'rose')),
  own(gift('一个名字特别长的限定礼物', 99, 98_901, 'whale')),
  peer(gift('', 1, 0, '')),
  peer(call('CONNECTED_COMPLETED', { durationSeconds: 754, mediaMode: 1 })),
  own(call('CALLEE_MISSED')),
  peer(call('RESOURCE_ERROR')),
  peer({ ...text('您的订单已申请退款，请及时处理'), extra: order }),
  own({ ...text('退款已通过'), extra: order }),
  own(
    custom('SysNotify', {
      content: '邀请你加入「月光歌房」，一起来唱歌',
      bizType: 'LIVE_ROOM_INVITE',
      button: { text: '进入房间', path: '/live-room?roomId=1' },
    }),
  ),
  own({ ...text('这条还在路上'), sentStatus: 'sending' }),
  own({ ...text('这条没发出去，点红点再试一次'), sentStatus: 'failed' }),
  own({ ...picture('posts/7.webp', 640, 480), sentStatus: 'failed' }),
]

/**
 * The sender is set after peer() has filled in 'ann', so it replaces that one. Without a button
 * text the button is undefined.
 */
const notice = (content: string, button?: string) => ({
  ...peer(
    custom('SysNotify', {
      content,
      bizType: 'ORDER',
      button: button && { text: button, path: '/orders/center' },
    }),
    200 * minute,
  ),
  senderUserId: 'VT_SYS_001',
})

// Sets the clock back to a day ago. This has to stand after the history and before the notices,
// which then fall 200, 400 and 600 minutes later.
at = Date.now() - day
export const notices = [
  notice('欢迎来到玩伴！'),
  notice('你的订单已被接单，陪玩师会在 10 分钟内联系你。', '查看订单'),
  notice(
    `${'关于规范平台服务秩序的通知：为了让每一位用户都有安心、愉快的体验，请勿在平台外交易。'.repeat(4)}`,
    '了解详情',
  ),
] as readonly ImMessage[]
