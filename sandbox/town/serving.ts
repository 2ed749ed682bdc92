import { Companions } from '../companions/companions'
import { Dice } from '../core/dice'
import { has, type Order, type StepCode } from '../orders/order'
import { Orders } from '../orders/orders'
import { reviewTags } from '../orders/review_tags'
import { isOpen, stageOf } from '../orders/stages'
import type { Neighbour } from './neighbour'
import { tradeOf } from './shop_talk'
import type { TownLife } from './town_life'
import type { Values } from './words'

interface Deed {
  /** Seconds after the step. */
  readonly after: readonly [least: number, most: number]
  readonly run: (me: Neighbour, order: Order, town: TownLife) => void
}

const DAY = 86_400_000
/** What keeps a companion from taking an order: never a buyer's first. */
const excuses = ['手上这单还没结束，怕你等太久', '刚坐下吃饭，怕怠慢你', '家里网络不太稳，怕影响你']
const refusalsIn = 4

const take: Deed = {
  after: [5, 20],
  run(me, order, town) {
    const dice = Dice.for(order.id, order.buyerId, me.userId)
    if (isRegular(order, town) && dice.roll(1, refusalsIn) === 1)
      me.call('POST', pathOf(order, 'cancel'), { reason: dice.pick(excuses) })
    else me.call('POST', pathOf(order, 'accept'))
  },
}
const greet: Deed = {
  after: [2, 6],
  run: (me, order) => say(me, order, 'accepted', { begin: tradeOf(order.skillId).begin }),
}
const finish: Deed = {
  after: [60, 120],
  run: (me, order) => me.call('POST', pathOf(order, 'complete-request')),
}
const answerRefund: Deed = {
  after: [8, 25],
  run(me, order, town) {
    const path = `refunds/${order.refunds.at(-1)?.id}`
    // Who has done the work sometimes insists on it.
    const insists =
      has(order, 'COMPLETE_REQUESTED') && Dice.for(order.id, me.userId, 'refund').roll(1, 3) === 1
    if (!insists) return me.call('POST', pathOf(order, `${path}/approve`))
    const skill = town.sandbox.service(Companions).findSkill(order.companionSkillId)
    me.call('POST', pathOf(order, `${path}/reject`), {
      reason: '已服务完毕',
      description: '约好的都陪满了，记录在图里，麻烦再看一下。',
      evidenceUrls: skill?.published?.screenshotUrls,
    })
  },
}
const review: Deed = {
  after: [12, 40],
  run(me, order, town) {
    const tags = Dice.for(order.id, 'tags').shuffle(reviewTags.companionLikeTags.map(({ label }) => label))
    const orders = town.sandbox.service(Orders).of(order.buyerId, 'buyer').toReversed()
    const read = orders.map(({ companionReview }) => companionReview?.content ?? '')
    const content = me.wordsFor('review', order.id, {}, read)
    me.call('POST', pathOf(order, 'reviews'), { liked: true, content, tags: tags.slice(0, 2) })
  },
}

/** What companions do after each step of an order. */
const deeds: Readonly<Partial<Record<StepCode, readonly Deed[]>>> = {
  PLACED: [take],
  ACCEPTED: [greet, finish],
  CHOSEN: [greet, finish],
  REFUSED: [
    {
      after: [1, 4],
      run: (me, order) => say(me, order, 'refused', { reason: order.steps.at(-1)?.detail ?? '' }),
    },
  ],
  COMPLETE_REQUESTED: [{ after: [2, 5], run: (me, order) => say(me, order, 'finished') }],
  COMPLETED: [review],
  BUYER_REVIEWED: [review],
  REFUND_REQUESTED: [answerRefund],
  REFUND_REJECTED: [finish],
  REFUND_CLOSED: [finish],
  REFUNDED: [finish],
}

export function serveOrders(town: TownLife): void {
  const orders = town.sandbox.service(Orders)
  const expect = (order: Order) => {
    const { id, companionId, buyerId, steps } = order
    const step = steps.at(-1)
    if (!step || town.isNeighbour(buyerId)) return
    for (const [place, { after, run }] of (deeds[step.code] ?? []).entries()) {
      const seconds = Dice.for(id, companionId, step.code, `${place}`).roll(...after)
      town.plan(`${id} ${place}`, companionId, step.at, seconds, (me) => {
        // Something else may have happened since.
        if (orders.find(id, companionId).steps.length === steps.length) run(me, order, town)
      })
    }
  }
  const isFresh = (order: Order) => (order.steps.at(-1)?.at ?? 0) > town.sandbox.now() - DAY
  for (const userId of town.neighboursHere()) {
    for (const order of orders.of(userId, 'companion')) if (isOpen(order) || isFresh(order)) expect(order)
  }
  town.hear(orders.stepped, expect)
}

const pathOf = ({ id }: Order, action: string) => `/api/v1/service-orders/${id}/${action}`

const say = (
  me: Neighbour,
  { id, buyerId }: Order,
  situation: 'accepted' | 'refused' | 'finished',
  values?: Values,
) => me.say(buyerId, `${id} ${situation}`, situation, values)

/** The buyer has had an order with this companion before, to the end. */
const isRegular = ({ buyerId, companionId }: Order, { sandbox }: TownLife): boolean =>
  sandbox
    .service(Orders)
    .of(buyerId, 'buyer')
    .some((other) => other.companionId === companionId && stageOf(other).phase === 'completed')
