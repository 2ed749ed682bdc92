import type { IncomingMessage } from 'node:http'
import { Readable } from 'node:stream'
import { Accounts } from '../../../sandbox/accounts/accounts'
import { ApiError, type Session } from '../../../sandbox/core/api'
import type { Sandbox } from '../../../sandbox/core/sandbox'
import { type Device, ImService } from '../../../sandbox/im/im_service'
import { MediaFiles } from '../../../sandbox/im/media_files'
import type { Clock } from '../../../src/platform/clock/clock'
import { RongcloudChatrooms } from './rongcloud_chatrooms'
import { RongcloudChats, type RongcloudRequest } from './rongcloud_chats'
import { RongcloudPhone } from './rongcloud_phone'

export interface RongcloudWays {
  /** 多设备消息同步: several phones may be signed in, and each gets everything. */
  readonly syncs: boolean
  /** A second window of a browser throws the first one out. Else that one only hears nothing any more. */
  readonly kicksWindows: boolean
  /** Who is put out of a voice room can't be in its chatroom either. */
  readonly blocks: boolean
}

/** Where kits reach the service, at the sandbox's own address. */
export const rongcloudPath = '/rongcloud'
const kickedCode = 4001
const tokenIncorrect = 31004
/** So long who has lost the connection stays in their chatrooms. */
const stayMs = 30_000

/**
 * RongCloud's service over the world of a sandbox: what the back end sends goes this way, too, and a test finds in the
 * sandbox what is true. Phones speak to it by `fakeRongcloud`.
 */
export class RongcloudService {
  readonly #ways: RongcloudWays
  readonly #accounts: Accounts
  readonly #im: ImService
  readonly #chats: RongcloudChats
  readonly #chatrooms: RongcloudChatrooms
  readonly #phones = new Set<RongcloudPhone>()
  /** Who is here. To the back end all that somebody has connected is one device. */
  readonly #users = new Map<string, Device & { leftAt: number }>()
  /** Sessions that a sign-in elsewhere has ended, by their tokens. Where phones are synchronised they go on. */
  readonly #earlier = new Map<string, Session>()

  constructor(
    private readonly sandbox: Sandbox,
    private readonly clock: Clock,
    ways: Partial<RongcloudWays> = {},
  ) {
    this.#ways = { syncs: false, kicksWindows: false, blocks: true, ...ways }
    const { now, every } = clock
    this.#accounts = sandbox.service(Accounts)
    this.#im = sandbox.service(ImService)
    const ring = (userId: string, frame: object, except?: object) => {
      for (const phone of this.#phonesOf(userId)) if (phone !== except) phone.ring(frame)
    }
    this.#chats = new RongcloudChats(sandbox, this.#ways.syncs, ring)
    this.#chatrooms = new RongcloudChatrooms(sandbox, this.#ways.blocks, now, ring)
    this.#accounts.changed.listen(({ userId, endedSession }) => {
      if (this.#ways.syncs && endedSession && this.#accounts.isSignedIn(userId))
        this.#earlier.set((endedSession as Session & { readonly imToken: string }).imToken, endedSession)
    })
    sandbox.socket(
      rongcloudPath,
      (socket, request) =>
        new RongcloudPhone(sandbox.world, this.#answer, (phone) => this.#detach(phone), socket, request),
    )
    sandbox.onClose(every(stayMs / 6, () => this.#forgetWhoLeft()))
  }

  #phonesOf(userId: string): readonly RongcloudPhone[] {
    return [...this.#phones].filter(({ session }) => session?.userId === userId)
  }

  readonly #answer = (phone: RongcloudPhone, request: RongcloudRequest) => {
    const { op } = request
    if (op === 'connect') return this.#connect(phone, request)
    if (!phone.session) return { code: 401 }
    if (op === 'ping') return {}
    if (op === 'upload') return this.#upload(request)
    const { userId } = phone.session
    return (
      this.#chats.answer(phone, userId, request) ?? this.#chatrooms.answer(userId, request) ?? { code: 400 }
    )
  }

  #connect(phone: RongcloudPhone, { token, deviceId, windowId }: RongcloudRequest): object {
    const session = this.#accounts.findByImToken(token) ?? this.#earlier.get(token)
    if (!session) return { code: tokenIncorrect }
    const { userId } = session
    for (const other of this.#phonesOf(userId)) {
      if (other.windowId === windowId) other.end()
      else if (other.deviceId !== deviceId) {
        if (!this.#ways.syncs) other.end(kickedCode)
      } else if (this.#ways.kicksWindows) other.end(kickedCode)
      else other.isQuiet = true
    }
    Object.assign(phone, { session, deviceId, windowId })
    this.#phones.add(phone)
    this.#greet(userId)
    return { userId, time: this.clock.now() }
  }

  #greet(userId: string): void {
    if (this.#users.has(userId)) return
    const phones = () => this.#phonesOf(userId)
    const user = {
      leftAt: 0,
      get deviceId() {
        return phones().at(-1)?.session?.deviceId ?? ''
      },
      // The kits pull what there is.
      push() {},
      end: () => {
        if (this.#ways.syncs && this.#accounts.isSignedIn(userId)) return
        for (const phone of phones()) phone.end(kickedCode)
      },
    }
    this.#users.set(userId, user)
    this.#im.attach(userId, user)
  }

  #detach(phone: RongcloudPhone): void {
    this.#phones.delete(phone)
    const user = this.#users.get(phone.session?.userId ?? '')
    if (user) user.leftAt = this.clock.now()
  }

  #forgetWhoLeft(): void {
    for (const [userId, user] of this.#users) {
      if (this.#phonesOf(userId).length > 0 || this.clock.now() - user.leftAt < stayMs) continue
      this.#users.delete(userId)
      this.#im.detach(userId, user)
    }
  }

  async #upload({ type, bytes }: RongcloudRequest): Promise<object> {
    const file = Readable.from([Buffer.from(bytes, 'base64')])
    const request = Object.assign(file, { headers: { 'content-type': type } }) as unknown as IncomingMessage
    try {
      return { address: await this.sandbox.service(MediaFiles).save(request) }
    } catch (error) {
      return { code: error instanceof ApiError ? error.code : 500 }
    }
  }
}
