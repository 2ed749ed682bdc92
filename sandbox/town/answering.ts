import { Dice } from '../core/dice'
import { ImService } from '../im/im_service'
import { isKept, type Message, SYSTEM } from '../im/message'
import type { Order, StepCode } from '../orders/order'
import { Orders } from '../orders/orders'
import type { Neighbour } from './neighbour'
import type { TownLife } from './town_life'
import { kindOf, understand } from './understanding'
import type { Situation } from './words'

/** A talk is over after so long without a word, or when an order goes on. */
const TALK_MS = 30 * 60_000
/** So often somebody answers in a talk, and then leaves it at that. */
const MOST_ANSWERS = 2

/** With these a talk begins anew: nobody takes a gift without thanks, or declines a call without a word. */
const openings: readonly (Situation | undefined)[] = ['gift', 'call']

/** Steps after which companions say something by themselves. */
const spokenOf: readonly StepCode[] = ['ACCEPTED', 'CHOSEN', 'REFUSED', 'COMPLETE_REQUESTED']

export function answerMessages(town: TownLife): void {
  const im = town.sandbox.service(ImService)
  const expect = (message: Message) => {
    const { from, to, time } = message
    if (!isKept(message) || from === SYSTEM || town.isNeighbour(from)) return
    const seconds = Dice.for(to, from).roll(3, 7)
    town.plan(`answer ${to} ${from}`, to, time, seconds, (me) => answer(town, me, from))
  }
  for (const userId of town.neighboursHere()) {
    for (const { lastMessage } of im.conversations.list(userId, new Set())) {
      const isNew = lastMessage.time > town.sandbox.now() - TALK_MS
      if (isNew && lastMessage.to === userId) expect(lastMessage)
    }
  }
  town.hear(im.written, expect)
}

function answer(town: TownLife, me: Neighbour, peer: string): void {
  const { sandbox } = town
  const { conversations } = sandbox.service(ImService)
  const history = conversations.history(me.userId, peer, 0, Number.POSITIVE_INFINITY)
  const own = history.filter(({ from }) => from === me.userId)
  const order = lastOrderBetween(town, me.userId, peer)
  const step = order?.steps.at(-1)
  // What they are going to say about the order comes first, and is an answer as well.
  if (step && spokenOf.includes(step.code) && !own.some(({ time }) => time > step.at)) return

  const opening = history.find((message) => message.from === peer && openings.includes(kindOf(message)))
  const begunAt = Math.max(sandbox.now() - TALK_MS, step?.at ?? 0, opening?.time ?? 0)
  const answers = own.filter(({ key, time }) => time > begunAt && key?.startsWith('answer ')).length
  const unanswered = history.slice(0, own[0] && history.indexOf(own[0]))
  const isOpening = opening !== undefined && unanswered.includes(opening)
  const message = isOpening ? opening : unanswered[0]
  if (!message || answers >= MOST_ANSWERS) return
  const { situation, values } = understand(town, message, answers, order)
  me.say(peer, `${isOpening ? 'opening' : 'answer'} ${message.uid}`, situation, values)
}

/** The latest that one has with the other as its companion, if anything became of it a short while ago. */
function lastOrderBetween({ sandbox }: TownLife, companionId: string, buyerId: string): Order | undefined {
  const orders = sandbox.service(Orders).of(companionId, 'companion')
  const order = orders.find((each) => each.buyerId === buyerId)
  return (order?.steps.at(-1)?.at ?? 0) > sandbox.now() - TALK_MS ? order : undefined
}
