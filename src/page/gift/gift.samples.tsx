import type { SampleGroup } from '../../lib_base/comm/sample'
import { type GiftCounter, showLiveRoomGiftSheet } from '../../manager/gift/gift_sheet'
import { ChatGiftItem, SendChatGiftResp } from '../../model/gift/chat_gift_models'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'
import { routes } from './gift_routes'

const media = `${location.origin}/media`

const gift = (id: string, name: string, priceDiamond: number, type = 'NORMAL') =>
  ChatGiftItem.fromJson({ id, name, priceDiamond, type, icon: `${media}/gifts/${id}.svg` })

const gifts = [
  gift('heart', '小心心', 1),
  gift('tea', '奶茶', 10),
  gift('bear', '名字特别特别长的抱抱熊', 52),
  gift('fireworks', '漫天烟花', 1200, 'SPECIAL'),
  gift('gone', '没有图片', 88_888, 'LIMITED'),
]

const seats = ['月亮', '橘子汽水', '雪梨', '', '阿澈', '北北', '霍然'].map(
  (displayName, seatIndex) =>
    ({
      userId: `seat-${seatIndex}`,
      seatIndex,
      displayName,
      avatar: displayName && `${media}/faces/${seatIndex + 1}.webp`,
    }) as LiveRoomSeatData,
)

const open = (parts: Partial<GiftCounter>, receivers = seats) =>
  showLiveRoomGiftSheet({
    counter: {
      cachedGifts: gifts,
      balanceDiamonds: 128_600,
      refreshGifts: async () => gifts,
      sendGift: async () => SendChatGiftResp.fromJson({}),
      ...parts,
    },
    receivers,
  })

const fail = async () => {
  throw new Error('网络异常，请检查网络后重试')
}

export const samples: SampleGroup = {
  title: '礼物',
  pages: routes,
  samples: [
    { name: '语音房送礼', open: () => open({}) },
    { name: '麦上没有人', open: () => open({ balanceDiamonds: undefined }, []) },
    { name: '礼物加载失败', open: () => open({ cachedGifts: [], refreshGifts: fail }) },
    { name: '没有礼物', open: () => open({ cachedGifts: [], refreshGifts: async () => [] }) },
    {
      name: '礼物已下架',
      open: () =>
        open({
          refreshGifts: fail,
          sendGift: async () => {
            throw new Error('礼物不存在')
          },
        }),
    },
  ],
}
