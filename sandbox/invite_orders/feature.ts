import { isLongerThan } from '../../src/lib_base/util/characters'
import { readText } from '../../src/lib_base/util/record_reader'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import { isOwnFile } from '../core/own_files'
import { cursorPage, numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Coupons } from '../coupons/coupons'
import { Diamonds } from '../wallet/diamonds'
import { bidOf, misfitOf } from './bidding'
import type { InviteOrder, InviteRules, InviteWish } from './invite_order'
import { type BidWords, InviteOrders, notFound } from './invite_orders'
import { priceOfWish } from './invite_pricing'
import { menu } from './menu'
import { showBid, showHallItem, showInvite, showInviteSummary } from './show_invite'

const root = '/api/v1/invite-orders'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const orders = sandbox.service(InviteOrders)
  const diamonds = sandbox.service(Diamonds)
  sandbox.every(1000, () => orders.keepTime())

  // Publishing

  api.user('GET', `${root}/form-config`, ({ userId, query }) => {
    const blockReason = orders.blockReasonFor(userId)
    const isWanted = ({ skillId }: { readonly skillId: string }) => skillId === query.skillId
    return {
      // The skill that was asked for comes first, but the user may want something else this time.
      skills: menu.toSorted((a, b) => Number(isWanted(b)) - Number(isWanted(a))),
      ruleConfig: orders.rules,
      remainingDiamonds: diamonds.balance(userId),
      publishAllowed: blockReason === undefined,
      blockReason: blockReason ?? '',
      defaultGenderRequirement: 'UNLIMITED',
      publishTips: { items: tipsOf(orders.rules) },
    }
  })

  api.user('POST', `${root}/preview`, ({ userId, body }) => {
    const wish = readWish(body)
    const { choice, terms, purchase } = priceOfWish(sandbox, userId, wish, orders.rules)
    const balance = diamonds.balance(userId)
    return {
      priceOption: choice.price,
      pricingScope: 'LEVEL_TWO',
      quantity: terms.quantity,
      totalDiamondAmount: terms.payable,
      balanceEnough: balance >= terms.payable,
      availableDiamondBalance: balance,
      selectTimeoutSeconds: orders.rules.selectTimeoutSeconds,
      remark: wish.remark,
      originDiamondAmount: purchase.amount,
      couponDiscountAmountDiamond: purchase.amount - terms.payable,
      appliedCouponId: terms.couponId || null,
      couponPreview: sandbox.service(Coupons).preview(userId, purchase),
      tipText: tipsOf(orders.rules)[0],
      orderConfirmTips: ['选定陪玩师后立即开始服务。', '为保障你的权益，请勿私下交易。'],
    }
  })

  api.user('POST', root, ({ userId, body }) => {
    const order = orders.publish(userId, readWish(body), readText(body.clientRequestId))
    const { id, terms, status, expireAt } = order
    return { orderId: id, frozenDiamondAmount: terms.payable, status, expireAt: localTime(expireAt) }
  })

  // Looking

  api.user('POST', `${root}/list`, ({ userId, body }) => {
    const { statuses } = body
    const isWanted = (order: InviteOrder) =>
      !Array.isArray(statuses) || statuses.includes(orders.statusOf(order))
    const page = numberedPage(orders.of(userId).filter(isWanted), body.page, body.pageSize)
    return { ...page, items: page.items.map((order) => showInviteSummary(sandbox, order, userId)) }
  })

  api.user('GET', `${root}/hall`, ({ userId, query }) => {
    const isFor = (order: InviteOrder) =>
      order.userId === userId || !!bidOf(order, userId) || misfitOf(sandbox, order, userId) === undefined
    const { items, ...page } = cursorPage(orders.open(), query, isFor)
    return { ...page, items: items.map((order) => showHallItem(sandbox, order, userId)) }
  })

  api.user('GET', `${root}/:id`, ({ userId, params: { id = '' } }) => {
    const order = orders.find(id)
    if (!order) throw notFound()
    return showInvite(sandbox, order, userId)
  })

  // Bidding and choosing

  api.user('POST', `${root}/:id/bids`, ({ userId, params: { id = '' }, body }) => {
    const bid = orders.bid(id, userId, readWords(body))
    return showBid(sandbox, orders.find(id)!, bid)
  })

  api.user('POST', `${root}/:id/select-companion`, ({ userId, params: { id = '' }, body }) =>
    showInvite(sandbox, orders.choose(id, userId, readText(body.bidId)), userId),
  )

  api.user('POST', `${root}/:id/cancel`, ({ userId, params: { id = '' } }) =>
    showInvite(sandbox, orders.withdraw(id, userId), userId),
  )
}

/** The rules in words, as they are now: what the app says by itself names a ban that there may not be. */
const tipsOf = (rules: InviteRules): readonly string[] => [
  `发布成功后会先冻结对应钻石，${minutes(rules.selectTimeoutSeconds)} 分钟内未选人会自动退回${rules.sameDayForbidden ? '，当天不能再发布' : ''}。`,
  `单日最多可取消 ${rules.cancelLimitPerDay} 次，次日重新计算。`,
  `如果抢单人数少于 ${rules.cancelFreeBidThreshold} 人，且等待超过 ${minutes(rules.cancelFreeWaitSeconds)} 分钟后取消，本次不会计入取消次数。`,
]

const minutes = (seconds: number): number => Math.round(seconds / 60)

// What the app sends

type Body = Readonly<Record<string, unknown>>

const readWish = (body: Body): InviteWish => ({
  skillId: readText(body.skillId),
  levelOneId: readText(body.levelOneId),
  levelTwoId: readText(body.levelTwoId),
  priceOptionId: readText(body.priceOptionId),
  quantity: Number(body.quantity),
  genderRequirement:
    body.genderRequirement === 'MALE' || body.genderRequirement === 'FEMALE'
      ? body.genderRequirement
      : 'UNLIMITED',
  remark: readText(body.remark),
  couponId: body.useCoupon === true ? readText(body.selectedCouponId) : '',
})

/** The longest that can be written, and spoken. */
const [MOST_LETTERS, MOST_SECONDS] = [120, 15]

function readWords(body: Body): BidWords {
  const type = body.bidType === 'TEXT' || body.bidType === 'VOICE' ? body.bidType : 'QUICK'
  const message = type === 'TEXT' ? readText(body.message) : ''
  const voiceUrl = type === 'VOICE' ? readText(body.voiceUrl) : ''
  const voiceSeconds = type === 'VOICE' ? Math.trunc(Number(body.voiceDurationSeconds)) : 0
  if (type === 'TEXT' && (message === '' || isLongerThan(message, MOST_LETTERS)))
    throw new ApiError(400, `请输入抢单内容，最多${MOST_LETTERS}字`)
  if (type === 'VOICE' && !(isOwnFile(voiceUrl) && voiceSeconds >= 1 && voiceSeconds <= MOST_SECONDS))
    throw new ApiError(400, '请重新录制抢单语音')
  return { type, message, voiceUrl, voiceSeconds }
}
