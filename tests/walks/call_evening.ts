import { Dice } from '../../sandbox/core/dice'
import { goodLine, type LineFaults } from '../support/bad_line'
import { newNearWorld } from '../support/near/near_world'
import { SoundTown, type SoundWay } from '../support/near/sound_town'
import type { RongcloudWays } from '../support/rongcloud/rongcloud_service'
import { callActs } from './call_acts'
import { cardsOf, loneCalls, oddities, talksOn } from './call_beliefs'
import { CallerPhone } from './caller_phone'
import type { CallerWindow } from './caller_window'
import { owners, type Person, type PhoneName, type Step } from './three_people'
import { putOut } from './walks'

export type CallStep = Step<keyof typeof callActs>

export interface CallPlan {
  readonly way: SoundWay
  readonly ways?: Partial<RongcloudWays>
  readonly faults?: LineFaults
  /** How wrong the phones' clocks are. */
  readonly skewsMs?: readonly number[]
  readonly steps: readonly CallStep[]
}

const seconds = 1_000

/** Three people call each other, on a clock of their own. */
export class CallEvening {
  readonly #clock = newNearWorld()
  readonly #town: SoundTown
  readonly #userIds: Readonly<Record<Person, string>>
  readonly #phones: ReadonlyMap<PhoneName, CallerPhone>
  readonly #wrong = new Set<string>()
  /** The calls in which two people have talked. */
  readonly #talks = new Set<string>()

  constructor(private readonly plan: CallPlan) {
    const { way, ways, faults = goodLine, skewsMs = [] } = plan
    const town = new SoundTown(this.#clock, way, ways)
    this.#town = town
    this.#userIds = { ann: town.person('ann'), bo: town.person('bo'), cy: town.person('cy') }
    const dice = Dice.for('lines', '1')
    this.#phones = new Map(
      (Object.keys(owners) as PhoneName[]).map((name, at) => {
        const phone = new CallerPhone(name, this.#userIds[owners[name]], town, dice, skewsMs[at])
        phone.line.faults = faults
        return [name, phone]
      }),
    )
  }

  get #all(): readonly CallerPhone[] {
    return [...this.#phones.values()]
  }
  get #windowsInCalls(): readonly CallerWindow[] {
    return this.#all.flatMap(({ windows }) => windows).filter(({ call }) => call)
  }

  /** Gives what went wrong. */
  async live(): Promise<readonly string[]> {
    for (const name of ['ann', 'bo', 'cy'] as const) this.#phones.get(name)?.signIn()
    await this.#pass(10 * seconds)
    for (const [name, act, other, ms] of this.plan.steps) {
      const phone = this.#phones.get(name)!
      void callActs[act][1]({ phone, window: phone.window, other: this.#userIds[other] })
      await this.#pass(ms)
    }
    await this.#comeToRest()
    await this.#turnToEachWindow()
    await this.#callEachOther()
    this.#readCards()
    this.#note(...putOut(this.#all))
    for (const { windows } of this.#all) for (const window of windows) window.vanish()
    await this.#clock.pass(0)
    this.#town.sandbox.close()
    return [...this.#wrong]
  }

  #note(...what: readonly string[]): void {
    for (const each of what) this.#wrong.add(each)
  }

  async #pass(ms: number): Promise<void> {
    for (let left = ms; left >= 0; left -= seconds) {
      await this.#clock.pass(Math.min(left, seconds))
      this.#note(...oddities(this.#all))
      for (const callId of talksOn(this.#all)) this.#talks.add(callId)
    }
  }

  /** Every line is good, and nobody does anything: what rings ends, and only who talks to somebody goes on. */
  async #comeToRest(): Promise<void> {
    for (const phone of this.#all) {
      phone.line.faults = goodLine
      phone.setNetwork(true)
      phone.window?.look('resumed')
    }
    for (const wait of [25, 75]) {
      await this.#pass(wait * seconds)
      // What has only just happened may still be on its way.
      const lone = loneCalls(this.#all)
      await this.#pass(2 * seconds)
      this.#note(...loneCalls(this.#all).filter((what) => lone.includes(what)))
    }
    for (const { busy, call, page } of this.#windowsInCalls) {
      const { media, phase } = call!
      if (phase !== 'connected') this.#note(`${page.name} is ${phase} for ever`)
      else if (busy.includes('microphone') !== media.isMicrophoneEnabled)
        this.#note(`the microphone of ${page.name} isn’t as its switch says`)
    }
    for (const window of this.#windowsInCalls) window.withCall((call) => call.hangUp())
    await this.#pass(5 * seconds)
    this.#note(...this.#windowsInCalls.map(({ page }) => `${page.name} can’t hang up`))
  }

  /** What a window behind another one has to say, it says when its user turns to it. */
  async #turnToEachWindow(): Promise<void> {
    for (const { windows } of this.#all.filter(({ windows }) => windows.length > 1))
      for (const window of windows) {
        window.page.focus()
        window.look('resumed')
        await this.#pass(10 * seconds)
      }
    for (const { window, windows } of this.#all)
      for (const other of windows) if (other !== window) other.vanish()
  }

  /** Whatever has been, everybody can be called. */
  async #callEachOther(): Promise<void> {
    const phones = Object.values(this.#userIds).map((userId) => {
      const own = this.#all.filter((phone) => phone.userId === userId)
      const phone = own.findLast(({ account }) => account) ?? own[0]!
      for (const other of own) if (other !== phone && other.account) other.signOut()
      if (!phone.account) phone.signIn()
      for (const { media } of phone.windows) media.releaseLiveRoom('room')
      return phone
    })
    await this.#pass(10 * seconds)
    for (const [at, caller] of phones.entries()) await this.#call(caller, phones[(at + 1) % phones.length]!)
  }

  async #call(caller: CallerPhone, callee: CallerPhone): Promise<void> {
    const expect = (isSo: boolean, what: string) =>
      isSo || this.#note(`${caller.name} calls ${callee.name}: ${what}, ${caller.window?.page.toasts.at(-1)}`)
    const things = () => this.#windowsInCalls.flatMap(({ busy }) => busy)
    const takeUp = (act: 'answer' | 'hangUp') => {
      const window = this.#windowsInCalls.find(({ phone }) => phone === callee)
      window?.withCall((call) => call[act]())
    }
    caller.window?.place(callee.userId, 'video')
    await this.#pass(3 * seconds)
    expect(things().includes('ring'), 'nothing rings')
    takeUp('answer')
    await this.#pass(3 * seconds)
    const devices = things().filter((thing) => thing === 'microphone' || thing === 'camera')
    expect(devices.length === 4, `on is only ${devices}`)
    await this.#pass(10 * seconds)
    takeUp('hangUp')
    await this.#pass(3 * seconds)
    expect(this.#windowsInCalls.length === 0, 'it doesn’t end')
    const { outcome, durationSeconds = 0 } = cardsOf(callee.userId, this.#town).at(-1) ?? {}
    expect(
      outcome === 'connectedCompleted' && [12, 13].includes(durationSeconds),
      `the chat says ${outcome} ${durationSeconds}`,
    )
  }

  /** A card that couldn't be sent stays with the caller. */
  #readCards(): void {
    const cards = Object.values(this.#userIds).flatMap((userId) => cardsOf(userId, this.#town))
    const ids = cards.map(({ callId }) => callId)
    this.#note(...ids.filter((id, at) => ids.indexOf(id) !== at).map((id) => `${id} has two cards`))
    for (const { callId, outcome } of cards)
      if (this.#talks.has(callId) && outcome !== 'connectedCompleted')
        this.#note(`they talked in ${callId}, and the chat says ${outcome}`)
  }
}
