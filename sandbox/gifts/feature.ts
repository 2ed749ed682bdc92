import { readdirSync } from 'node:fs'
import { readText } from '../../src/lib_base/util/record_reader'
import { type Account, Accounts } from '../accounts/accounts'
import { ApiError, FileReply, type UserCall } from '../core/api'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { Diamonds } from '../wallet/diamonds'
import { type GiftRecord, Gifts } from './gifts'

const pictures = 'sandbox/gifts/assets/'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const gifts = sandbox.service(Gifts)
  const diamonds = sandbox.service(Diamonds)
  const im = sandbox.service(ImService)

  api.user('GET', '/api/v1/gift/list', ({ query }) => ({
    gifts: gifts.availableIn(readText(query.scene) || 'OUTSIDE_ROOM'),
  }))

  api.user('POST', '/api/v1/gift/send', ({ userId, body }) => {
    const { record, isNew } = gifts.give(userId, {
      giftId: readText(body.giftId),
      receiverId: readText(body.receiverId),
      quantity: Number(body.quantity),
      giftScene: readText(body.giftScene) || 'OUTSIDE_ROOM',
      sourceScene: readText(body.sourceScene),
      sourceId: readText(body.sourceId),
      clientRequestId: readText(body.clientRequestId),
    })
    if (isNew) im.sendGift(userId, record.receiverId, messageOf(record))
    return {
      success: true,
      recordId: record.id,
      remainingDiamonds: diamonds.balance(userId),
      animationResource: record.gift.animationResource,
      riskTip: gifts.riskTipFor(userId),
    }
  })

  /** A gift as both chats show it. */
  const messageOf = ({ id, gift, quantity, totalCostDiamond, ...record }: GiftRecord): object => {
    const [sender, receiver] = [accounts.find(record.senderId), accounts.find(record.receiverId)]
    return {
      giftRecordId: id,
      clientRequestId: record.clientRequestId,
      giftId: gift.id,
      giftName: gift.name,
      giftIcon: gift.icon,
      animationResource: gift.animationResource,
      giftCount: quantity,
      giftPriceDiamond: gift.priceDiamond,
      totalPriceDiamond: totalCostDiamond,
      senderName: sender?.nickname,
      senderAvatar: sender?.avatar,
      receiverName: receiver?.nickname,
      receiverAvatar: receiver?.avatar,
      giftScene: record.giftScene,
      sourceScene: record.sourceScene,
      sourceId: record.sourceId,
    }
  }

  const list =
    (side: 'senderId' | 'receiverId') =>
    ({ userId, body }: UserCall) => {
      const isWanted = (record: GiftRecord) =>
        record[side] === userId &&
        (['sourceScene', 'giftScene'] as const).every((key) => !body[key] || record[key] === body[key])
      const { items, hasMore, ...page } = numberedPage(
        gifts.records.filter(isWanted),
        body.page,
        body.pageSize,
      )
      return {
        list: items.map(({ senderId, receiverId, ...record }) => ({
          ...record,
          sender: person(accounts.find(senderId)),
          receiver: person(accounts.find(receiverId)),
        })),
        ...page,
        noMore: !hasMore,
      }
    }
  api.user('POST', '/api/v1/gift/records/sent', list('senderId'))
  api.user('POST', '/api/v1/gift/records/received', list('receiverId'))

  const names = new Set(readdirSync(pictures))
  api.guest('GET', '/media/gifts/:name', ({ params: { name = '' } }) => {
    if (!names.has(name)) throw new ApiError(404, '图片不存在')
    return new FileReply(pictures + name, { 'Cache-Control': 'max-age=86400' })
  })
}

const person = (account: Account | undefined) => ({
  uid: account?.userId,
  nickname: account?.nickname,
  avatar: account?.avatar,
  gender: account?.gender,
})
