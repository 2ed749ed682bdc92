import { randomBytes } from 'node:crypto'
import { EventStream } from '../../src/lib_base/util/event_stream'
import type { Session } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { people } from './people'

/** What the back end itself knows of a user. Other features add their part with `describe`. */
export interface Account {
  readonly userId: string
  readonly nickname: string
  readonly avatar: string
  readonly mobile: string
  readonly loginType: string
  readonly newUser: boolean
  readonly needCompleteProfile: boolean
  readonly roles: readonly string[]
  readonly currentIdentity: string
  readonly banInfo: {
    readonly banLogin: boolean
    readonly banRecharge: boolean
    readonly banOrder: boolean
    readonly banSendMsg: boolean
  } | null
  readonly gender: string
  readonly birthDate: string
  readonly introduction: string
  readonly photos: readonly string[]
  readonly voiceSignatureUrl: string
  readonly city: string
  readonly createTime: string
  readonly interestSkillIds: readonly string[]
  readonly wechatUnionId: string
  readonly qqOpenId: string
  readonly douyinOpenId: string
  readonly realNameStatus: boolean
  readonly youthModePassword: string
  readonly isClosed: boolean
}

interface LiveSession extends Session {
  readonly imToken: string
}

export interface AccountChange {
  readonly userId: string
  /** Set when the change is the end of a session, such as by a sign-in on another device. */
  readonly endedSession?: Session
}

const newToken = () => randomBytes(32).toString('hex')

const loginKeys = ['mobile', 'wechatUnionId', 'qqOpenId', 'douyinOpenId'] as const

const blank: Omit<Account, 'userId' | 'createTime'> = {
  nickname: '',
  avatar: '',
  mobile: '',
  loginType: 'MOBILE',
  newUser: true,
  needCompleteProfile: true,
  roles: ['PLAYER'],
  currentIdentity: 'PLAYER',
  banInfo: null,
  gender: 'UNKNOWN',
  birthDate: '',
  introduction: '',
  photos: [],
  voiceSignatureUrl: '',
  city: '',
  interestSkillIds: [],
  wechatUnionId: '',
  qqOpenId: '',
  douyinOpenId: '',
  realNameStatus: false,
  youthModePassword: '',
  isClosed: false,
}

/** Who has an account, and who is signed in where: each user on one device at a time. */
export class Accounts {
  readonly changed = new EventStream<AccountChange>()
  /** Gives the user's id. */
  readonly signedIn = new EventStream<string>()
  readonly #accounts: Table<Account>
  readonly #reachedBy
  readonly #named
  readonly #spelledWith
  /** By their tokens. */
  readonly #sessions: Table<LiveSession>
  readonly #sessionsOf
  readonly #sessionsWith
  readonly #parts: ((userId: string) => object)[] = []
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#accounts = sandbox.world.table('accounts', blank)
    this.#reachedBy = this.#accounts.index((account) => loginKeys.map((key) => `${key} ${account[key]}`))
    this.#named = this.#accounts.index(({ nickname }) => nickname)
    this.#spelledWith = this.#accounts.index(({ nickname }) => nickname.toLowerCase().split(''))
    this.#sessions = sandbox.world.table('sessions')
    this.#sessionsOf = this.#sessions.index(({ userId }) => userId)
    this.#sessionsWith = this.#sessions.index(({ imToken }) => imToken)
    if (this.#accounts.isNew) for (const person of people) this.create(person)
  }

  all(): readonly Account[] {
    return this.#accounts.all()
  }

  find(userId: string): Account | undefined {
    return this.#accounts.get(userId)
  }

  /** Undefined for who has closed the account, too: nothing reaches them. */
  findOpen(userId: string): Account | undefined {
    const account = this.find(userId)
    return account?.isClosed ? undefined : account
  }

  /** The user's name; their id while they have chosen none. */
  nameOf(userId: string): string {
    return this.find(userId)?.nickname || userId
  }

  findBy(key: (typeof loginKeys)[number], value: string): Account | undefined {
    return value === '' ? undefined : this.#reachedBy(`${key} ${value}`)[0]
  }

  named(nickname: string): readonly Account[] {
    return this.#named(nickname)
  }

  /** Users whose names contain a word, which must be in small letters. */
  withWord(word: string): readonly Account[] {
    const [fewest = []] = word
      .split('')
      .map((letter) => this.#spelledWith(letter))
      .sort((a, b) => a.length - b.length)
    return fewest.filter(({ nickname }) => nickname.toLowerCase().includes(word))
  }

  create(fields: Partial<Account>): Account {
    const userId = String(10_000 + this.#accounts.nextNumber())
    const createTime = localTime(this.#now())
    const account: Account = { ...blank, createTime, ...fields, userId }
    this.#accounts.set(userId, account)
    return account
  }

  update(userId: string, changes: Partial<Omit<Account, 'userId'>>): void {
    if (!this.#accounts.has(userId)) return
    this.#accounts.update(userId, changes)
    this.changed.emit({ userId })
  }

  /** Adds to every user's record what another feature knows of them, such as the balance. */
  describe(part: (userId: string) => object): void {
    this.#parts.push(part)
  }

  /** The user's record as the app reads it, with the tokens of the session when one is given. */
  profile(userId: string, session?: Session): Readonly<Record<string, unknown>> {
    const parts = this.#parts.map((part) => part(userId))
    const tokens = session && { token: session.token, imToken: this.#sessions.get(session.token)?.imToken }
    return Object.assign({ diamonds: 0, vipLevel: 0 }, this.find(userId), ...parts, tokens)
  }

  findSession(token: string): Session | undefined {
    return this.#sessions.get(token)
  }

  isSignedIn(userId: string): boolean {
    return this.#sessionsOf(userId).length > 0
  }

  /** Whose IM token this is. A refresh makes the old one void. */
  findByImToken(imToken: string): Session | undefined {
    return this.#sessionsWith(imToken)[0]
  }

  /** Starts a session and ends the user's others. */
  signIn(account: Account, deviceId: string): Session {
    const session = { userId: account.userId, deviceId, token: newToken(), imToken: newToken() }
    const ended = this.#endSessions(account.userId)
    this.#sessions.set(session.token, session)
    for (const other of ended) {
      // Who signs in again on the same device has a newer token now, and isn't thrown out.
      if (other.deviceId !== deviceId) this.changed.emit({ userId: account.userId, endedSession: other })
    }
    this.signedIn.emit(account.userId)
    return session
  }

  /** Nobody can sign in to the account any more, and its number is free. Others read that it was closed. */
  close(userId: string): void {
    this.update(userId, { ...blank, nickname: '已注销用户', isClosed: true })
    this.signOut(userId)
  }

  /** Ends every session of the user. */
  signOut(userId: string): void {
    for (const endedSession of this.#endSessions(userId)) this.changed.emit({ userId, endedSession })
  }

  refreshImToken(token: string): void {
    if (this.#sessions.has(token)) this.#sessions.update(token, { imToken: newToken() })
  }

  #endSessions(userId: string): readonly Session[] {
    const ended = this.#sessionsOf(userId)
    for (const { token } of ended) this.#sessions.delete(token)
    return ended
  }
}
