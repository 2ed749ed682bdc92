import { randomBytes } from 'node:crypto'
import { EventStream } from '../../src/lib_base/util/event_stream'
import type { Session } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'
import { people } from './people'

/** What the back end itself knows of a user. Other features add their part with `describe`. */
export interface Account {
  readonly userId: string
  nickname: string
  avatar: string
  mobile: string
  loginType: string
  newUser: boolean
  needCompleteProfile: boolean
  roles: string[]
  currentIdentity: string
  banInfo: { banLogin: boolean; banRecharge: boolean; banOrder: boolean; banSendMsg: boolean } | null
  gender: string
  birthDate: string
  introduction: string
  photos: string[]
  voiceSignatureUrl: string
  city: string
  createTime: string
  interestSkillIds: string[]
  wechatUnionId: string
  qqOpenId: string
  douyinOpenId: string
  realNameStatus: boolean
  youthModePassword: string
}

interface LiveSession extends Session {
  imToken: string
}

interface Stored {
  lastId: number
  readonly accounts: Record<string, Account>
  readonly sessions: LiveSession[]
}

export interface AccountChange {
  readonly userId: string
  /** Set when the change is the end of a session, such as by a sign-in on another device. */
  readonly endedSession?: Session
}

const newToken = () => randomBytes(32).toString('hex')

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
}

/** Who has an account, and who is signed in where: each user on one device at a time. */
export class Accounts {
  readonly changed = new EventStream<AccountChange>()
  readonly #slice: Slice<Stored>
  readonly #parts: ((userId: string) => object)[] = []
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#slice = sandbox.world.slice(
      'accounts',
      (): Stored => ({ lastId: 10_000, accounts: {}, sessions: [] }),
    )
    if (this.all().length === 0) for (const person of people) this.create(person)
  }

  all(): readonly Account[] {
    return Object.values(this.#slice.data.accounts)
  }

  find(userId: string): Account | undefined {
    return this.#slice.data.accounts[userId]
  }

  findBy(key: 'mobile' | 'wechatUnionId' | 'qqOpenId' | 'douyinOpenId', value: string): Account | undefined {
    return value === '' ? undefined : this.all().find((account) => account[key] === value)
  }

  create(fields: Partial<Account>): Account {
    const userId = String(++this.#slice.data.lastId)
    const createTime = new Date(this.#now()).toISOString()
    const account: Account = { ...structuredClone(blank), createTime, ...fields, userId }
    this.#slice.data.accounts[userId] = account
    this.#slice.save()
    return account
  }

  update(userId: string, changes: Partial<Omit<Account, 'userId'>>): void {
    const account = this.find(userId)
    if (!account) return
    Object.assign(account, changes)
    this.#slice.save()
    this.changed.emit({ userId })
  }

  /** Adds to every user's record what another feature knows of them, such as the balance. */
  describe(part: (userId: string) => object): void {
    this.#parts.push(part)
  }

  /** The user's record as the app reads it, with the tokens of the session when one is given. */
  profile(userId: string, session?: Session): object {
    const parts = this.#parts.map((part) => part(userId))
    const tokens = session && { token: session.token, imToken: this.#live(session.token)?.imToken }
    return Object.assign({ diamonds: 0, vipLevel: 0 }, this.find(userId), ...parts, tokens)
  }

  findSession(token: string): Session | undefined {
    return this.#live(token)
  }

  /** Whose IM token this is. A refresh makes the old one void. */
  findByImToken(imToken: string): Session | undefined {
    return imToken === ''
      ? undefined
      : this.#slice.data.sessions.find((session) => session.imToken === imToken)
  }

  /** Starts a session and ends the user's others. */
  signIn(account: Account, deviceId: string): Session {
    const session = { userId: account.userId, deviceId, token: newToken(), imToken: newToken() }
    const ended = this.#endSessions((other) => other.userId === account.userId)
    this.#slice.data.sessions.push(session)
    this.#slice.save()
    for (const other of ended) {
      // The same device has only a newer token now, and no one to throw out.
      if (other.deviceId !== deviceId) this.changed.emit({ userId: account.userId, endedSession: other })
    }
    return session
  }

  /** Ends every session of the user, such as after closing the account. */
  signOut(userId: string): void {
    const ended = this.#endSessions((session) => session.userId === userId)
    for (const endedSession of ended) this.changed.emit({ userId, endedSession })
  }

  refreshImToken(token: string): void {
    const session = this.#live(token)
    if (!session) return
    session.imToken = newToken()
    this.#slice.save()
  }

  #live(token: string): LiveSession | undefined {
    return token === '' ? undefined : this.#slice.data.sessions.find((session) => session.token === token)
  }

  #endSessions(matches: (session: Session) => boolean): readonly Session[] {
    const { sessions } = this.#slice.data
    const ended = sessions.filter(matches)
    sessions.splice(0, sessions.length, ...sessions.filter((session) => !matches(session)))
    this.#slice.save()
    return ended
  }
}
