import { Dice } from '../../sandbox/core/dice'
import { Blacklist } from '../../sandbox/im/blacklist'
import { goodLine } from './bad_line'
import { chatActs } from './chat_acts'
import { asSent, type ChatLine, ChatTruth, chatOn, listOn } from './chat_beliefs'
import { ChatPhone } from './chat_phone'
import type { ChatWindow } from './chat_window'
import { NearTown } from './near_town'
import { newNearWorld } from './near_world'
import type { RongcloudWays } from './rongcloud_service'
import { disagreements } from './walks'

/** Nobody says more in an evening. */
const mostPages = 30

/** Whose each phone is. */
export const owners = { ann: 'ann', 'ann’s other phone': 'ann', bo: 'bo', cy: 'cy' } as const
type Person = (typeof owners)[keyof typeof owners]

/** Which phone's user does what, whom it is about, and how many milliseconds pass then. */
export type ChatStep = readonly [
  phone: keyof typeof owners,
  act: keyof typeof chatActs,
  other: Person,
  ms: number,
]

export interface ChatPlan {
  readonly messaging: NearTown['messaging']
  readonly ways?: Partial<RongcloudWays>
  readonly delayMs?: number
  readonly storageMs?: number
  readonly steps: readonly ChatStep[]
}

/** Three people and their chats, on a clock of their own. */
export class ChatEvening {
  readonly #clock
  readonly #town: NearTown
  readonly #userIds: Readonly<Record<Person, string>>
  readonly #phones: Readonly<Record<keyof typeof owners, ChatPhone>>
  readonly #wrong: string[] = []
  /** What stood in a chat, and so has to be there in the end, with the phone on which it was written. */
  readonly #written = new Map<string, ChatPhone>()

  constructor(private readonly plan: ChatPlan) {
    const { messaging, ways, storageMs } = plan
    this.#clock = newNearWorld({ storageMs })
    const town = new NearTown(this.#clock, messaging, ways)
    this.#town = town
    const userIds = { ann: town.person('ann'), bo: town.person('bo'), cy: town.person('cy') }
    this.#userIds = userIds
    const dice = Dice.for('lines', '1')
    const phones = Object.entries(owners).map(([name, owner]) => {
      const phone = new ChatPhone(name, userIds[owner], town, dice)
      // RongCloud's kit takes in all that comes.
      const doublesOneIn = messaging === 'sandbox' ? 10 : Number.POSITIVE_INFINITY
      phone.line.faults = { ...goodLine, delayMs: plan.delayMs ?? goodLine.delayMs, doublesOneIn }
      return [name, phone]
    })
    this.#phones = Object.fromEntries(phones)
  }

  /** What is wrong in the end. */
  async live(): Promise<readonly string[]> {
    const { ann, bo, cy } = this.#phones
    for (const phone of [ann, bo, cy]) phone.signIn()
    await this.#pass(10_000)
    for (const [at, [name, act, other, ms]] of this.plan.steps.entries()) {
      const phone = this.#phones[name]
      const text = `${owners[name]} ${at}`
      void chatActs[act][1]({ phone, other: this.#userIds[other], text, clock: this.#clock })
      await this.#pass(ms)
    }
    await this.#comeToRest()
    for (const phone of this.#usedPhones) this.#judgeMarks(phone)
    for (const phone of this.#usedPhones) await this.#sendAgain(phone)
    for (const phone of this.#usedPhones) await this.#judge(phone)
    this.#judgeWritten()
    for (const phone of this.#usedPhones) for (const window of phone.windows) window.vanish()
    await this.#clock.pass(0)
    this.#town.sandbox.close()
    return this.#wrong.map((text) =>
      Object.entries(this.#userIds).reduce((told, [name, userId]) => told.replaceAll(userId, name), text),
    )
  }

  get #usedPhones(): readonly ChatPhone[] {
    return Object.values(this.#phones).filter(({ windows }) => windows.length > 0)
  }

  #othersOf({ userId }: ChatPhone): readonly string[] {
    return Object.values(this.#userIds).filter((other) => other !== userId)
  }

  async #pass(ms: number): Promise<void> {
    await this.#clock.pass(ms)
    for (const phone of this.#usedPhones)
      for (const { chat } of phone.windows)
        for (const { isOutgoing, messageType, previewText } of chat?.messages.rows ?? [])
          if (isOutgoing && messageType === 'text') this.#written.set(previewText, phone)
  }

  /** The lines are good, nobody is blocked, and each phone has one window that its user looks at. */
  async #comeToRest(): Promise<void> {
    const { sandbox } = this.#town
    sandbox.world.transaction(() => {
      for (const phone of this.#usedPhones)
        for (const other of this.#othersOf(phone)) sandbox.service(Blacklist).set(phone.userId, other, false)
    })
    for (const phone of this.#usedPhones) {
      phone.line.faults = goodLine
      phone.setNetwork(true)
      phone.window!.page.refusedWrites = 0
      phone.window!.look('resumed')
    }
    await this.#pass(30_000)
    for (const phone of this.#usedPhones) {
      const others = phone.windows.filter((window) => window !== phone.window)
      for (const window of others) window.vanish()
      // What was lost or left unfinished is made up for at the next start.
      if (phone.hadNoRoom || others.length > 0) phone.reload()
      phone.window!.closeChat()
    }
    await this.#pass(30_000)
  }

  /** Gives the phone's window once its user is signed in there, with a connection. */
  async #use(phone: ChatPhone): Promise<ChatWindow> {
    if (!phone.account) {
      phone.signIn()
      await this.#pass(30_000)
    }
    const { im } = phone.window!
    if (im.phase !== 'connected') this.#wrong.push(`${phone.name} isn’t connected: ${im.statusText}`)
    return phone.window!
  }

  async #sendAgain(phone: ChatPhone): Promise<void> {
    const window = await this.#use(phone)
    for (const other of this.#othersOf(phone)) {
      await this.#read(phone, other)
      void window.sendAgain()
      await this.#pass(5_000)
      window.closeChat()
    }
  }

  /** Opens a chat and goes up to its beginning. All that was said is there. */
  async #read(phone: ChatPhone, other: string): Promise<void> {
    const window = phone.window!
    window.openChat(other)
    await this.#pass(3_000)
    const { messages } = window.chat!
    for (let page = 0; page < mostPages && messages.hasMoreHistory && messages.rows.length > 0; page++) {
      void window.inChat(() => messages.loadMoreHistory())
      await this.#pass(1_000)
    }
    const { said } = chatOn(window)
    const truth = new ChatTruth(this.#town, phone.userId).with(other)
    this.#compare(`${phone.name} in the chat with ${other}`, { said }, { said: truth })
  }

  /** Over RongCloud a phone hears little of what is read, marked and deleted on another one. */
  #knowsAll({ userId }: ChatPhone): boolean {
    const isOnlyOne = this.#usedPhones.filter((phone) => phone.userId === userId).length === 1
    return isOnlyOne || this.plan.messaging === 'sandbox'
  }

  /** Before anybody has touched anything: what is unread, pinned or muted. What wasn't sent is in no list but this one. */
  #judgeMarks(phone: ChatPhone): void {
    if (!phone.account || !this.#knowsAll(phone) || phone.hadNoRoom) return
    const truth = new ChatTruth(this.#town, phone.userId).list
    const marksOf = (lines: readonly ChatLine[]) =>
      lines
        .filter(({ peer }) => truth.some((line) => line.peer === peer))
        .map(({ last: _, ...marks }) => marks)
        .sort((one, other) => Number(one.peer) - Number(other.peer))
    this.#compare(phone.name, { marks: marksOf(listOn(phone.window!)) }, { marks: marksOf(truth) })
  }

  /** RongCloud deletes a chat with all that has come since. The phone shows that all the same. */
  #withoutRemains({ deleted }: ChatPhone, lines: readonly ChatLine[], truth: readonly ChatLine[]) {
    if (this.plan.messaging === 'sandbox') return lines
    const isThere = ({ peer, last }: ChatLine) =>
      truth.some((line) => line.peer === peer) || [undefined, last].includes(deleted.get(peer))
    return lines.filter(isThere)
  }

  #compare(...facts: Parameters<typeof disagreements>): void {
    this.#wrong.push(...disagreements(...facts))
  }

  async #judge(phone: ChatPhone): Promise<void> {
    const window = await this.#use(phone)
    const truth = new ChatTruth(this.#town, phone.userId)
    void window.run(() => window.list?.refreshConversations())
    await this.#pass(1_000)
    const list = this.#withoutRemains(phone, listOn(window), truth.list)
    const unread = list.reduce((sum, line) => sum + line.unread, 0)
    this.#compare(phone.name, { badge: window.im.chatUnreadCount }, { badge: unread })
    if (this.#knowsAll(phone)) this.#compare(phone.name, { list }, { list: truth.list })
    for (const other of this.#othersOf(phone)) {
      await this.#read(phone, other)
      const { unsent } = chatOn(window)
      this.#compare(`${phone.name} in the chat with ${other}`, { unsent }, { unsent: [] })
      window.closeChat()
    }
    const { heard } = window
    const twice = heard.filter((uid, at) => heard.indexOf(uid) !== at)
    if (twice.length > 0 && !phone.hadNoRoom)
      this.#wrong.push(`${phone.name} was told of ${twice.length} messages twice`)
  }

  #judgeWritten(): void {
    const { ann, bo } = this.#phones
    const all = [ann, bo].flatMap((phone) =>
      this.#othersOf(phone).flatMap((other) =>
        phone === bo && other === ann.userId ? [] : new ChatTruth(this.#town, phone.userId).with(other),
      ),
    )
    for (const [text, phone] of this.#written) {
      if (phone.hadNoRoom) continue
      const count = all.filter((each) => each === asSent(text)).length
      if (count !== 1) this.#wrong.push(`“${text}” was sent ${count} times`)
    }
  }
}
