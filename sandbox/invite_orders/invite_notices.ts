import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { findSkill } from '../skills/catalogue'
import { blockReasonOf } from './bidding'
import type { InviteBid, InviteEnding, InviteOrder } from './invite_order'

interface News {
  readonly text: string
  readonly button?: string
  readonly bizType?: string
  readonly extra?: object
}

const endings: Readonly<Record<InviteEnding, string>> = { CANCELED: '已取消', EXPIRED: '已超时失效' }

/** What people read when something happens to an invite order. The button leads there. */
export class InviteNotices {
  readonly #sandbox: Sandbox
  readonly #im: ImService

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#im = sandbox.service(ImService)
  }

  /** Tells the companions who are online and fit the order. */
  published(order: InviteOrder): void {
    const { skillId, userId, levelOneName, terms } = order
    const able = this.#sandbox
      .service(Companions)
      .offering(skillId)
      .filter((skill) => this.#im.isOnline(skill.userId))
      .filter((skill) => blockReasonOf(this.#sandbox, order, skill.userId) === undefined)
    const wish = `${levelOneName}，${terms.unitPrice}钻/${terms.unitName}`
    const text = `${this.#nickname(userId)}正在找${nameOf(order)}陪玩师：${wish}`
    for (const skill of able) this.#send(skill.userId, order, { text, button: '去抢单' })
  }

  bidCreated(order: InviteOrder, { companionId }: InviteBid): void {
    this.#send(order.userId, order, {
      text: `${this.#nickname(companionId)}抢了你的约单${nameOf(order)}，去看看吧。`,
      button: '去选人',
      bizType: 'INVITE_ORDER_BID_CREATED',
    })
  }

  bidSelected(order: InviteOrder, { companionId }: InviteBid): void {
    const { userId, serviceOrderId } = order
    const publisher = this.#nickname(userId)
    this.#send(companionId, order, {
      text: `${publisher}选中了你，${nameOf(order)}可以开始啦。`,
      bizType: 'INVITE_ORDER_BID_SELECTED',
      extra: { bizType: 'ORDER_STATUS', serviceOrderId },
    })
    this.#tellBidders(order, `${publisher}的约单${nameOf(order)}已选定其他陪玩师。`, companionId)
  }

  /** For an order that was withdrawn, or for which nobody was chosen in time. */
  ended(order: InviteOrder, ending: InviteEnding): void {
    const { userId, terms, id } = order
    const text = `你的约单${nameOf(order)}超时未选人，${terms.payable}钻已退回你的账户。`
    // The notice leads to the publisher's orders, too, where this one stands among the others.
    const extra = { bizType: 'ORDER_STATUS', serviceOrderId: id }
    if (ending === 'EXPIRED') this.#send(userId, order, { text, extra })
    this.#tellBidders(order, `${this.#nickname(userId)}的约单${nameOf(order)}${endings[ending]}。`)
  }

  #tellBidders(order: InviteOrder, text: string, except?: string): void {
    for (const { companionId } of order.bids)
      if (companionId !== except) this.#send(companionId, order, { text })
  }

  #send(reader: string, { id, userId }: InviteOrder, news: News): void {
    const { text, button = '查看约单', bizType, extra } = news
    this.#im.sendNotice(reader, {
      content: text,
      button: { text: button, path: '/invite-order/detail' },
      bizType,
      extra: { inviteOrderId: id, requesterUserId: userId, ...extra },
    })
  }

  #nickname(userId: string): string {
    return this.#sandbox.service(Accounts).find(userId)?.nickname || '对方'
  }
}

const nameOf = ({ skillId }: InviteOrder): string => `「${findSkill(skillId)?.name}」`
