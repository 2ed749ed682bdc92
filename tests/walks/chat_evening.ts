import { Dice } from '../../sandbox/core/dice'
import { Blacklist } from '../../sandbox/im/blacklist'
import { goodLine } from '../support/bad_line'
import { NearTown } from '../support/near/near_town'
import { newNearWorld } from '../support/near/near_world'
import type { RongcloudWays } from '../support/rongcloud/rongcloud_service'
import { chatActs } from './chat_acts'
import {
  asSent,
  historyOf,
  toldTwice,
  unsentMessages,
  wrongBadge,
  wrongLines,
  wrongMarks,
  wrongMessages,
} from './chat_beliefs'
import { ChatPhone } from './chat_phone'
import { owners, type Person, type PhoneName, type Step } from './three_people'
import { putOut } from './walks'

/** Nobody says more in an evening. */
const mostPages = 30

export type ChatStep = Step<keyof typeof chatActs>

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
  readonly #phones: Readonly<Record<PhoneName, ChatPhone>>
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
    // Before anybody has touched anything.
    for (const phone of this.#usedPhones)
      if (phone.account && this.#knowsAll(phone) && this.#hadRoom(phone)) this.#note(wrongMarks(phone))
    for (const phone of this.#usedPhones) await this.#sendAgain(phone)
    for (const phone of this.#usedPhones) await this.#lookThrough(phone)
    this.#countWritten()
    this.#note(putOut(this.#usedPhones))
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

  /** Over RongCloud a phone hears little of what is read, marked and deleted on another one. */
  #knowsAll(phone: ChatPhone): boolean {
    return this.#phonesOf(phone).length === 1 || this.plan.messaging === 'sandbox'
  }

  /** What was read, but couldn't be stored, comes again as unread. */
  #hadRoom(phone: ChatPhone): boolean {
    return !this.#phonesOf(phone).some(({ hadNoRoom }) => hadNoRoom)
  }

  #phonesOf({ userId }: ChatPhone): readonly ChatPhone[] {
    return this.#usedPhones.filter((phone) => phone.userId === userId)
  }

  #note(what: readonly string[]): void {
    this.#wrong.push(...what)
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
      while (phone.windows.length > 1) phone.closeWindow()
      // What was lost or left unfinished is made up for at the next start.
      if (phone.hadNoRoom || phone.hasClosedWindow) phone.reload()
      phone.window!.closeChat()
    }
    await this.#pass(30_000)
  }

  /** The user takes this phone. */
  async #use(phone: ChatPhone): Promise<void> {
    if (!phone.account) {
      phone.signIn()
      await this.#pass(30_000)
    }
    const { phase, statusText } = phone.window!.im
    if (phase !== 'connected') this.#note([`${phone.name} isn’t connected: ${statusText}`])
  }

  /** Opens a chat and goes up to its beginning, with time for slow storage. */
  async #read(phone: ChatPhone, other: string): Promise<void> {
    const window = phone.window!
    window.openChat(other)
    await this.#pass(10_000)
    const { messages } = window.chat!
    for (let page = 0; page < mostPages && messages.hasMoreHistory && messages.rows.length > 0; page++) {
      void window.inChat(() => messages.loadMoreHistory())
      await this.#pass(5_000)
    }
    this.#note(wrongMessages(phone, other))
  }

  async #sendAgain(phone: ChatPhone): Promise<void> {
    await this.#use(phone)
    for (const other of this.#othersOf(phone)) {
      await this.#read(phone, other)
      void phone.window!.sendAgain()
      await this.#pass(5_000)
      phone.window!.closeChat()
    }
  }

  async #lookThrough(phone: ChatPhone): Promise<void> {
    await this.#use(phone)
    const window = phone.window!
    for (const other of this.#othersOf(phone)) {
      await this.#read(phone, other)
      this.#note(unsentMessages(phone))
      window.closeChat()
    }
    void window.run(() => window.list?.refreshConversations())
    await this.#pass(1_000)
    this.#note(wrongBadge(phone))
    if (this.#knowsAll(phone)) this.#note(wrongLines(phone))
    if (!phone.hadNoRoom) this.#note(toldTwice(phone))
  }

  #countWritten(): void {
    const { ann, bo, cy } = this.#phones
    const all = [historyOf(ann, bo.userId), historyOf(ann, cy.userId), historyOf(bo, cy.userId)].flat()
    for (const [text, { hadNoRoom }] of this.#written) {
      const count = all.filter((each) => each === asSent(text)).length
      if (count !== 1 && !hadNoRoom) this.#note([`“${text}” was sent ${count} times`])
    }
  }
}
