import type { ClientRole } from 'agora-rtc-sdk-ng'
import type { WebSocket } from 'ws'
import type { Sandbox, SocketListener } from '../../../sandbox/core/sandbox'
import { RtcChannels } from '../../../sandbox/rtc/rtc_channels'
import { type RtcClaims, RtcTokens } from '../../../sandbox/rtc/rtc_tokens'
import type { MediaKind } from '../../../src/platform/rtc/rtc_stay'

/** What a kit asks for. Each request gets an answer with its number, and a code when it is refused. */
export type AgoraRequest =
  | {
      readonly op: 'join'
      readonly channelId: string
      readonly uid: number
      readonly token: string
      /** One stay in the channel, over every loss of the line. */
      readonly visit: string
      readonly role: ClientRole
    }
  | { readonly op: 'role'; readonly role: ClientRole }
  | { readonly op: 'publish' | 'unpublish'; readonly kind: MediaKind }
  | { readonly op: 'subscribe'; readonly uid: number; readonly kind: MediaKind }
  | { readonly op: 'renew'; readonly token: string }
  | { readonly op: 'signal'; readonly uid: number; readonly signal: unknown }
  | { readonly op: 'ping' | 'leave' }

type AgoraJoin = AgoraRequest & { readonly op: 'join' }

/** What a kit is told unasked. */
export type AgoraNews =
  | { readonly news: 'online'; readonly uid: number }
  | { readonly news: 'offline'; readonly uid: number; readonly reason: string }
  | { readonly news: 'added' | 'removed'; readonly uid: number; readonly kind: MediaKind }
  | { readonly news: 'signal'; readonly uid: number; readonly visit: string; readonly signal: unknown }
  | { readonly news: 'banned' }
  | { readonly news: 'token expires' }
  | { readonly news: 'token expired' }

interface Member {
  readonly channelId: string
  readonly uid: number
  readonly visit: string
  /** Of the token that let them in. */
  readonly serial: number
  role: ClientRole
  readonly sent: Set<MediaKind>
  mayPublish: boolean
  isMuted: boolean
  expiresAt: number
  isWarned: boolean
  /** Absent while the connection is lost. */
  socket: WebSocket | undefined
  /** Seconds since anything was heard from them. */
  silence: number
}

const noticeMs = 30_000
/** How many seconds somebody keeps their place without a connection, and on one over which nothing comes. */
const [returnLimit, silenceLimit] = [10, 20]

/**
 * Agora's service as its kit for the web shows it, for the back end of a test, which issues the tokens. It silences nobody
 * by itself, tells a kit nothing about its rights, and who was put out may come back at once.
 *
 *   sandbox.service(AgoraService)
 */
export class AgoraService {
  readonly #channels = new Map<string, Map<number, Member>>()
  readonly #tokens: RtcTokens
  readonly #now: () => number

  constructor(private readonly sandbox: Sandbox) {
    this.#tokens = sandbox.service(RtcTokens)
    this.#now = sandbox.now
    sandbox.socket('/agora', (socket) => this.#accept(socket))
    sandbox.every(1_000, () => this.#lookAfterMembers())
    // Back ends can put somebody out of a channel there. For the rest they rely on the tokens that they issue.
    const remove = this.remove.bind(this)
    Object.assign(sandbox.service(RtcChannels), { remove, endPublishing() {}, setMuted() {} })
  }

  uidsIn(channelId: string): readonly number[] {
    return [...(this.#channels.get(channelId)?.keys() ?? [])]
  }

  remove(channelId: string, userId: string): void {
    this.sandbox.world.afterCommit(() => {
      const member = this.#memberOf(channelId, userId)
      // Who has lost the connection isn't there to be put out.
      if (!member?.socket) return
      tell(member, { news: 'banned' })
      this.#drop(member, 'Quit')
    })
  }

  /** For whom it isn't enough to trust the app: nobody hears or sees the user until they have a newer token. */
  endPublishing(channelId: string, userId: string): void {
    const member = this.#memberOf(channelId, userId)
    if (!member) return
    member.mayPublish = false
    member.sent.clear()
    this.#setRole(member, 'audience')
  }

  setMuted(channelId: string, userId: string, isMuted: boolean): void {
    const member = this.#memberOf(channelId, userId)
    if (!member) return
    member.isMuted = isMuted
    if (member.sent.has('audio')) this.#tellSent(member, 'audio', !isMuted)
  }

  /** Lets the user's tokens run out so soon, wherever they are. */
  expire(userId: string, ms: number): void {
    for (const channelId of this.#channels.keys()) {
      const member = this.#memberOf(channelId, userId)
      if (member) member.expiresAt = Math.min(member.expiresAt, this.#now() + ms)
    }
  }

  #memberOf(channelId: string, userId: string): Member | undefined {
    return this.#channels.get(channelId)?.get(this.#tokens.uidOf(userId))
  }

  #accept(socket: WebSocket): SocketListener {
    let member: Member | undefined
    return {
      receive: (message) => {
        const { id, ...request } = message as unknown as AgoraRequest & { readonly id: number }
        const answer = (code?: string) => socket.send(JSON.stringify({ id, code }))
        if (request.op === 'join') {
          const claims = this.#check(request)
          if (!claims) return answer('CAN_NOT_GET_GATEWAY_SERVER')
          answer()
          member = this.#admit(socket, request, claims)
        } else if (member?.socket !== socket) answer('NOT_IN_CHANNEL')
        else {
          member.silence = 0
          answer(this.#answer(member, request))
        }
      },
      closed: (code) => {
        if (member?.socket !== socket) return
        member.socket = undefined
        member.silence = 0
        // A page that closes takes leave.
        if (code === 1001) this.#drop(member, 'Quit')
      },
    }
  }

  /** Undefined when the token lets nobody in. */
  #check({ channelId, uid, visit, token }: AgoraJoin): RtcClaims | undefined {
    const claims = this.#tokens.check(token)
    if (claims?.channelId !== channelId || claims.uid !== uid) return undefined
    // On the lines of tests a client that was given up may arrive after the one that has taken its place.
    const present = this.#channels.get(channelId)?.get(uid)
    const isLate = present !== undefined && present.visit !== visit && claims.serial < present.serial
    return isLate ? undefined : claims
  }

  #admit(socket: WebSocket, request: AgoraJoin, claims: RtcClaims): Member {
    const { channelId, uid, visit, role } = request
    const members = this.#channels.get(channelId) ?? new Map<number, Member>()
    this.#channels.set(channelId, members)
    const before = members.get(uid)
    if (before && before.visit !== visit) {
      tell(before, { news: 'banned' })
      this.#drop(before, 'Quit')
    } else before?.socket?.close()
    const member: Member = {
      channelId,
      uid,
      visit,
      serial: claims.serial,
      role,
      sent: new Set(),
      mayPublish: claims.mayPublish,
      isMuted: false,
      expiresAt: claims.expiresAtMillis,
      isWarned: false,
      socket,
      silence: 0,
    }
    members.set(uid, member)
    if (role === 'host') this.#tellOthers(member, { news: 'online', uid })
    // Who comes back publishes anew what they did.
    if (before?.visit === visit) for (const kind of before.sent) this.#tellSent(member, kind, false)
    for (const other of members.values()) {
      if (other === member || other.role !== 'host') continue
      tell(member, { news: 'online', uid: other.uid })
      for (const kind of other.sent)
        if (!other.isMuted || kind === 'video') tell(member, { news: 'added', uid: other.uid, kind })
    }
    return member
  }

  /** Undefined, or the code of a refusal. */
  #answer(member: Member, request: AgoraRequest): string | undefined {
    const { channelId, uid, visit } = member
    const other = 'uid' in request ? this.#channels.get(channelId)?.get(request.uid) : undefined
    switch (request.op) {
      case 'role':
        this.#setRole(member, request.role)
        return undefined
      case 'publish':
        if (!member.mayPublish || member.role !== 'host') return 'NO_PRIVILEGE'
        member.sent.add(request.kind)
        if (!member.isMuted || request.kind === 'video') this.#tellSent(member, request.kind, true)
        return undefined
      case 'unpublish':
        if (member.sent.delete(request.kind)) this.#tellSent(member, request.kind, false)
        return undefined
      case 'subscribe':
        return other?.sent.has(request.kind) ? undefined : 'ERR_SUBSCRIBE_REQUEST_INVALID'
      case 'signal':
        if (other) tell(other, { news: 'signal', uid, visit, signal: request.signal })
        return undefined
      case 'renew': {
        const claims = this.#tokens.check(request.token)
        if (claims?.uid !== uid || claims.channelId !== channelId) return 'INVALID_TOKEN'
        const { mayPublish, expiresAtMillis: expiresAt } = claims
        Object.assign(member, { mayPublish, expiresAt, isWarned: false })
        return undefined
      }
      case 'leave':
        this.#drop(member, 'Quit')
    }
    return undefined
  }

  #setRole(member: Member, role: ClientRole): void {
    if (member.role === role) return
    member.role = role
    const { uid } = member
    this.#tellOthers(
      member,
      role === 'host' ? { news: 'online', uid } : { news: 'offline', uid, reason: 'BecomeAudience' },
    )
  }

  #tellSent(member: Member, kind: MediaKind, isSent: boolean): void {
    this.#tellOthers(member, { news: isSent ? 'added' : 'removed', uid: member.uid, kind })
  }

  #tellOthers(member: Member, news: AgoraNews): void {
    for (const other of this.#channels.get(member.channelId)?.values() ?? [])
      if (other !== member) tell(other, news)
  }

  #drop(member: Member, reason: string): void {
    const { channelId, uid, role } = member
    member.socket = undefined
    const members = this.#channels.get(channelId)
    if (members?.get(uid) !== member) return
    members.delete(uid)
    if (role === 'host') this.#tellOthers(member, { news: 'offline', uid, reason })
  }

  #lookAfterMembers(): void {
    for (const member of [...this.#channels.values()].flatMap((members) => [...members.values()])) {
      const leftMs = member.expiresAt - this.#now()
      if (++member.silence > (member.socket ? silenceLimit : returnLimit)) {
        // Whoever had only lost the line for so long hears of it, and comes back.
        member.socket?.close()
        this.#drop(member, 'ServerTimeOut')
      } else if (leftMs <= 0) {
        tell(member, { news: 'token expired' })
        this.#drop(member, 'ServerTimeOut')
      } else if (leftMs < noticeMs && !member.isWarned) {
        member.isWarned = true
        tell(member, { news: 'token expires' })
      }
    }
  }
}

const tell = ({ socket }: Member, news: AgoraNews) => socket?.send(JSON.stringify(news))
