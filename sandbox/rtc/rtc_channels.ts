import type { WebSocket } from 'ws'
import {
  type FromRtcService,
  RtcClose,
  type RtcPresence,
  type ToRtcService,
} from '../../src/platform/rtc/local/rtc_signals'
import type { Sandbox, SocketListener } from '../core/sandbox'
import type { Table } from '../core/table'
import type { World } from '../core/world'
import { type RtcClaims, RtcTokens } from './rtc_tokens'

/** How many seconds a member may be silent. The app says something every four. */
const SILENCE_LIMIT = 12
/** How many seconds a member whose connection dropped keeps its place. */
const RETURN_LIMIT = 10
const EXPIRY_NOTICE_MS = 30_000

interface Member {
  readonly visit: string
  claims: RtcClaims
  presence: RtcPresence
  /** Absent while the connection is lost. */
  socket?: WebSocket
  /** Seconds since it was last heard of, counted, so that a sandbox that stood still drops nobody. */
  silence: number
  told: string
  isWarned: boolean
}

/** What the back end has decided about one user in one channel. */
interface Ruling {
  /** Tokens up to this number give no right to publish. */
  readonly silencedUpTo?: number
  /** Tokens up to this number don't admit. */
  readonly removedUpTo?: number
  readonly isMuted?: boolean
}

/**
 * Who is in which RTC channel. Sound and pictures go straight from member to member; this tells each one whom to
 * have a line to and whom to play, so a member that may not publish is silent for everybody, whatever it sends.
 */
export class RtcChannels {
  readonly #channels = new Map<string, Map<number, Member>>()
  readonly #rulings: Table<Ruling>
  readonly #tokens: RtcTokens
  readonly #world: World
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#tokens = sandbox.service(RtcTokens)
    this.#world = sandbox.world
    this.#rulings = sandbox.world.table('rtc_rulings')
    this.#now = sandbox.now
    sandbox.every(1_000, () => this.#lookAfterMembers())
  }

  /** The user isn't heard or seen any more, until a newer token allows it. */
  endPublishing(channelId: string, userId: string): void {
    this.#rule(channelId, userId, { silencedUpTo: this.#tokens.serial })
  }

  /** Silences the user, or ends that, whatever their tokens say. */
  setMuted(channelId: string, userId: string, isMuted: boolean): void {
    this.#rule(channelId, userId, { isMuted })
  }

  /** Puts the user out of the channel. Only a newer token lets them in again. */
  remove(channelId: string, userId: string): void {
    this.#rule(channelId, userId, { removedUpTo: this.#tokens.serial })
    const uid = this.#tokens.uidOf(userId)
    this.#world.afterCommit(() => {
      const member = this.#channels.get(channelId)?.get(uid)
      if (!member) return
      close(member, RtcClose.removed)
      this.#forget(member, false)
    })
  }

  /** The users in a channel, by their RTC numbers. */
  uidsIn(channelId: string): readonly number[] {
    return [...(this.#channels.get(channelId)?.keys() ?? [])]
  }

  accept(socket: WebSocket): SocketListener {
    let member: Member | undefined
    return {
      receive: (received) => {
        const message = received as unknown as ToRtcService
        if (message.type === 'join') {
          member = this.#admit(socket, message)
          if (!member) socket.close(RtcClose.tokenRefused)
        } else if (member?.socket === socket) this.#handle(member, message)
      },
      closed: (code) => {
        if (member?.socket !== socket) return
        member.socket = undefined
        member.silence = 0
        // An engine that leaves says so, and so does a page that closes; anything else may be back in a moment.
        if (code === RtcClose.left || code === 1001) this.#forget(member, false)
      },
    }
  }

  #admit(socket: WebSocket, { token, channelId, uid, visit, presence }: ToRtcService & { type: 'join' }) {
    const claims = this.#tokens.check(token)
    if (claims?.channelId !== channelId || claims.uid !== uid) return undefined
    if (claims.serial <= (this.#ruling(claims).removedUpTo ?? 0)) return undefined
    const members = this.#channels.get(channelId) ?? new Map<number, Member>()
    this.#channels.set(channelId, members)
    const before = members.get(uid)
    // An engine that was given up may have been slow to arrive, and mustn't put out the one that has taken its place.
    if (before && before.visit !== visit && claims.serial < before.claims.serial) return undefined
    if (before) close(before, before.visit === visit ? RtcClose.replaced : RtcClose.removed)
    const member: Member = {
      visit,
      claims,
      presence: readPresence(presence),
      socket,
      silence: 0,
      told: '',
      isWarned: false,
    }
    members.set(uid, member)
    this.#tellAll(channelId)
    return member
  }

  #handle(member: Member, message: ToRtcService): void {
    const { channelId, uid } = member.claims
    member.silence = 0
    if (message.type === 'ping') send(member, { type: 'pong' })
    if (message.type === 'signal') {
      const other = this.#channels.get(channelId)?.get(message.to)
      if (other && this.#haveLine(member, other))
        send(other, { type: 'signal', from: uid, signal: message.signal })
    }
    if (message.type === 'presence') {
      member.presence = readPresence(message.presence)
      this.#tellAll(channelId)
    }
    if (message.type === 'renew') {
      const claims = this.#tokens.check(message.token)
      if (claims?.channelId !== channelId || claims.uid !== uid) return
      member.claims = claims
      member.isWarned = false
      this.#tellAll(channelId)
    }
  }

  #lookAfterMembers(): void {
    const now = this.#now()
    for (const member of [...this.#channels.values()].flatMap((members) => [...members.values()])) {
      const { socket } = member
      const leftMs = member.claims.expiresAtMillis - now
      member.silence++
      if (!socket && member.silence > RETURN_LIMIT) this.#forget(member, true)
      else if (socket && member.silence > SILENCE_LIMIT) socket.terminate()
      else if (leftMs <= 0) {
        close(member, RtcClose.tokenRefused)
        this.#forget(member, true)
      } else if (leftMs < EXPIRY_NOTICE_MS && !member.isWarned) {
        member.isWarned = true
        send(member, { type: 'tokenWillExpire' })
      }
    }
  }

  #forget({ claims: { channelId, uid } }: Member, dropped: boolean): void {
    const members = this.#channels.get(channelId)
    members?.delete(uid)
    if (members?.size === 0) this.#channels.delete(channelId)
    this.#tellAll(channelId, { uid, dropped })
  }

  #rule(channelId: string, userId: string, ruling: Ruling): void {
    const key = `${channelId}:${this.#tokens.uidOf(userId)}`
    this.#rulings.set(key, { ...this.#rulings.get(key), ...ruling })
    this.#world.afterCommit(() => this.#tellAll(channelId))
  }

  #ruling({ channelId, uid }: RtcClaims): Ruling {
    return this.#rulings.get(`${channelId}:${uid}`) ?? {}
  }

  /** What the member does, as far as it may. */
  #presenceOf({ claims, presence }: Member): RtcPresence & { mayPublish: boolean } {
    const { silencedUpTo = 0, isMuted = false } = this.#ruling(claims)
    const maySpeak = claims.mayPublish && claims.serial > silencedUpTo
    const speaks = maySpeak && presence.speaks
    const isHeard = speaks && !isMuted
    return {
      mayPublish: maySpeak && !isMuted,
      speaks,
      audio: isHeard && presence.audio,
      video: isHeard && presence.video,
    }
  }

  /** Two listeners have nothing to say to each other. */
  #haveLine(one: Member, other: Member): boolean {
    return one !== other && (this.#presenceOf(one).speaks || this.#presenceOf(other).speaks)
  }

  #tellAll(channelId: string, left?: { uid: number; dropped: boolean }): void {
    const members = [...(this.#channels.get(channelId)?.values() ?? [])]
    for (const member of members) {
      const news: FromRtcService = {
        type: 'channel',
        mayPublish: this.#presenceOf(member).mayPublish,
        members: members
          .filter((other) => this.#haveLine(member, other))
          .map((other) => {
            const { speaks, audio, video } = this.#presenceOf(other)
            return { uid: other.claims.uid, visit: other.visit, speaks, audio, video }
          }),
        left,
      }
      const text = JSON.stringify(news)
      if (text !== member.told) member.socket?.send(text)
      member.told = text
    }
  }
}

const send = (member: Member, message: FromRtcService) => member.socket?.send(JSON.stringify(message))

function close(member: Member, code: number): void {
  const { socket } = member
  // Taken away first, so that the closing isn't taken for a lost connection.
  member.socket = undefined
  socket?.close(code)
}

const readPresence = ({ speaks, audio, video }: RtcPresence): RtcPresence => ({
  speaks: speaks === true,
  audio: audio === true,
  video: video === true,
})
