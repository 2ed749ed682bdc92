import { Dice } from '../core/dice'
import { ImService } from '../im/im_service'
import { isKept, type Message, SYSTEM } from '../im/message'
import type { Step, StepCode } from '../orders/order'
import { Orders } from '../orders/orders'
import type { Neighbour } from './neighbour'
import type { TownLife } from './town_life'
import { talkAfter, understand } from './understanding'
import { numberFor } from './words'

/** A talk is over after so long without a word, or when an order goes on. */
const TALK_MS = 30 * 60_000
/** So often somebody answers in a talk, and then leaves it at that. */
const MOST_ANSWERS = 2

/** Steps after which companions say something by themselves. */
const spokenOf: readonly StepCode[] = ['ACCEPTED', 'CHOSEN', 'REFUSED', 'COMPLETE_REQUESTED']

export function answerMessages(town: TownLife): void {
  const im = town.sandbox.service(ImService)
  const expect = (message: Message) => {
    const { from, to, time } = message
    if (!isKept(message) || from === SYSTEM || town.isNeighbour(from)) return
    const seconds = Dice.for(to, from).roll(3, 7)
    town.plan(`answer ${to} ${from}`, to, time + seconds * 1000, (me) => answer(town, me, from))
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
  const step = lastStepBetween(town, me.userId, peer)
  const since = Math.max(sandbox.now() - TALK_MS, step?.at ?? 0)
  const talk = sandbox.service(ImService).conversations.history(me.userId, peer, 0, 50)
  const [last] = talk
  const own = talk.filter(({ from, time }) => from === me.userId && time > since)
  const answers = own.filter(({ key }) => key?.startsWith('answer '))
  if (last?.from !== peer || answers.length >= MOST_ANSWERS) return
  // What they are going to say about the order comes first, and is an answer as well.
  if (step && spokenOf.includes(step.code) && own.length === 0) return

  const usual = step && talkAfter[step.code]?.[answers.length]
  const { situation, values } = understand(town, last, usual)
  const number = numberFor(me.userId, peer, situation)
  const lines = [number, number + 1].map((each) => me.wordsFor(situation, each, values))
  // Whoever has nothing new to say goes back to work.
  if (!step) lines.push(me.wordsFor('leaving', number))
  const line = lines.find((each) => own.every(({ content }) => content.text !== each))
  if (line) me.write(peer, `answer ${last.uid}`, line)
}

/** Of the latest order that one has with the other as its companion, if that was a short while ago. */
function lastStepBetween({ sandbox }: TownLife, companionId: string, buyerId: string): Step | undefined {
  const orders = sandbox.service(Orders).of(companionId, 'companion')
  const step = orders.find((order) => order.buyerId === buyerId)?.steps.at(-1)
  return step && step.at > sandbox.now() - TALK_MS ? step : undefined
}
