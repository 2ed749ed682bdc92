import { Accounts } from '../accounts/accounts'
import { Companions } from '../companions/companions'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { findSkill } from '../skills/catalogue'
import { blockReasonOf } from './bidding'
import type { InviteBid, InviteOrder } from './invite_order'

/** What people read when something happens to an invite order. The button leads there. */
export class InviteNotices {
  readonly #sandbox: Sandbox
  readonly #im: ImService

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#im = sandbox.service(ImService)
  }

  /** Companions who are here now, and can do it. */
  published(order: InviteOrder): void {
    const { skillId, userId, levelOneName, terms } = order
    const able = this.#sandbox
      .service(Companions)
      .publishedSkills()
      .filter((skill) => skill.skillId === skillId && this.#im.isOnline(skill.userId))
      .filter((skill) => blockReasonOf(this.#sandbox, order, skill.userId) === undefined)
    const wish = `${nameOf(order)}陪玩师：${levelOneName}，${terms.unitPrice}钻/${terms.unitName}`
    for (const skill of able)
      this.#send(skill.userId, order, `${this.#nickname(userId)}正在找${wish}`, '去抢单')
  }

  bidCreated(order: InviteOrder, { companionId }: InviteBid): void {
    const text = `${this.#nickname(companionId)}抢了你的约单${nameOf(order)}，去看看吧。`
    this.#send(order.userId, order, text, '去选人', 'INVITE_ORDER_BID_CREATED')
  }

  bidSelected(order: InviteOrder, { companionId }: InviteBid): void {
    const publisher = this.#nickname(order.userId)
    const text = `${publisher}选中了你，${nameOf(order)}可以开始啦。`
    this.#send(companionId, order, text, '查看约单', 'INVITE_ORDER_BID_SELECTED')
    this.#tellBidders(order, `${publisher}的约单${nameOf(order)}已选定其他陪玩师。`, companionId)
  }

  /** It was withdrawn, or nobody was chosen in time. */
  ended(order: InviteOrder): void {
    const { status, userId, terms } = order
    const isLate = status === 'EXPIRED'
    const back = `你的约单${nameOf(order)}超时未选人，${terms.payable}钻已退回你的账户。`
    if (isLate) this.#send(userId, order, back, '查看约单')
    const how = isLate ? '已超时失效' : '已取消'
    this.#tellBidders(order, `${this.#nickname(userId)}的约单${nameOf(order)}${how}。`)
  }

  #tellBidders(order: InviteOrder, text: string, except?: string): void {
    for (const { companionId } of order.bids)
      if (companionId !== except) this.#send(companionId, order, text, '查看约单')
  }

  #send(reader: string, order: InviteOrder, content: string, buttonText: string, bizType?: string): void {
    const { id, userId, serviceOrderId } = order
    this.#im.sendNotice(reader, {
      content,
      button: { text: buttonText, path: '/invite-order/detail' },
      bizType,
      extra: { inviteOrderId: id, requesterUserId: userId, serviceOrderId },
    })
  }

  #nickname(userId: string): string {
    return this.#sandbox.service(Accounts).find(userId)?.nickname || '对方'
  }
}

const nameOf = ({ skillId }: InviteOrder): string => `「${findSkill(skillId)?.name}」`
