/*
 * Plays somebody in a voice room over bare sockets: it signs an account in, asks over HTTP through
 * the app's own gateway and follows the chatroom over the `/im` socket. Each request on that
 * socket carries a number, by which its answer finds the promise that waits for it; frames with
 * `push` answer nobody and change the entries or add events instead. `of` hands a phone out only
 * after it has connected and synced, so its methods can be called at once. Sound takes a second
 * socket, which `speak` opens.
 */
import WebSocket from 'ws'
import { Accounts } from '../../sandbox/accounts/accounts'
import { ApiClient } from '../../src/lib_base/net/api_client'
import {
  type LiveRoomChatroomEntries,
  parseRealtimeStateFromEntries,
} from '../../src/model/live_room/events/live_room_chatroom_entries'
import type { LiveRoomChatroomEvent } from '../../src/model/live_room/events/live_room_chatroom_event'
import { parseLiveRoomChatroomEventMessage } from '../../src/model/live_room/events/live_room_event_message'
import type { LiveRoomRealtimeState } from '../../src/model/live_room/session/live_room_realtime_records'
import type { LiveRoomRtcTokenPayload } from '../../src/model/live_room/session/live_room_replies'
import type { ImMessage } from '../../src/platform/im/im_message'
import type { FromRtcService } from '../../src/platform/rtc/local/rtc_signals'
import { LiveRoomApiGateway } from '../../src/service/live_room/live_room_api_gateway'
import type { BackEnd } from './back_end'

type Frame = Readonly<Record<string, unknown>>

/** Somebody in a voice room without a browser: asks as the app does, and keeps what the room's chatroom tells. */
export class RoomPhone {
  /** In the order of arrival. */
  readonly events: LiveRoomChatroomEvent[] = []
  readonly api: LiveRoomApiGateway
  /** Whether the others let this one's sound through. */
  isHeard = false
  #line: WebSocket | undefined
  entries: LiveRoomChatroomEntries = new Map()
  #lastId = 0
  readonly #answers = new Map<number, (answer: Frame) => void>()

  private constructor(
    readonly userId: string,
    client: ApiClient,
    private readonly socket: WebSocket,
  ) {
    this.api = new LiveRoomApiGateway(client)
    // Listens before anything is asked, so that the answer to the first `connect` already finds
    // its way.
    socket.on('message', (data) => this.#receive(JSON.parse(String(data))))
  }

  static async open({ sandbox, origin }: BackEnd, nickname: string): Promise<RoomPhone> {
    const accounts = sandbox.service(Accounts)
    return RoomPhone.of({ sandbox, origin }, accounts.create({ nickname, realNameStatus: true }).userId)
  }

  /** The phone of somebody who has an account. */
  static async of(
    { sandbox, origin }: Pick<BackEnd, 'sandbox' | 'origin'>,
    userId: string,
  ): Promise<RoomPhone> {
    const accounts = sandbox.service(Accounts)
    const account = accounts.find(userId)
    if (!account) throw new Error(`nobody is ${userId}`)
    const session = accounts.signIn(account, `phone-${userId}`)
    const client = new ApiClient()
    client.configureBaseUrl(origin)
    client.configureAuthTokenProvider(() => session.token)
    const socket = new WebSocket(`${origin.replace('http', 'ws')}/im`)
    // Sending on a socket that is still connecting throws, so the first request waits for this.
    await new Promise((done) => socket.once('open', done))
    const phone = new RoomPhone(userId, client, socket)
    const { imToken: token } = accounts.profile(userId, session) as { imToken: string }
    await phone.#ask('connect', { token })
    await phone.#ask('sync', {})
    return phone
  }

  /** Into the room and its chatroom. */
  async enter(roomId: string) {
    const snapshot = await this.api.joinRoom(roomId, 'audio11Seat')
    await this.listen(snapshot.chatroomId)
    return snapshot
  }

  async listen(chatroomId: string): Promise<void> {
    await this.#ask('join', { roomId: chatroomId })
    const { entries } = await this.#ask('entries', { roomId: chatroomId })
    // The answer replaces the whole map, so nothing stays of a chatroom that was listened to
    // before. Later pushes are merged into this one.
    this.entries = new Map(Object.entries((entries ?? {}) as Frame))
  }

  look = (roomId: string) => this.api.fetchSnapshot(roomId, 'audio11Seat')

  /** The room as its entries tell it now. */
  get room(): LiveRoomRealtimeState | undefined {
    return parseRealtimeStateFromEntries(this.entries)
  }

  /** Goes into the room's sound with an open microphone. */
  async speak(grant: Pick<LiveRoomRtcTokenPayload, 'agoraChannelId' | 'agoraUid' | 'agoraRtcToken'>) {
    const line = new WebSocket(`${this.socket.url.replace(/im$/, 'rtc')}`)
    this.#line = line
    line.on('message', (data) => {
      const news: FromRtcService = JSON.parse(String(data))
      if (news.type === 'channel') this.isHeard = news.mayPublish
    })
    line.on('close', () => {
      // After a second `speak` the older line may close late; that must not silence the newer one,
      // so only the current line counts.
      if (line === this.#line) this.isHeard = false
    })
    await new Promise((done) => line.once('open', done))
    const { agoraChannelId: channelId, agoraUid: uid, agoraRtcToken: token } = grant
    const presence = { speaks: true, audio: true, video: false }
    // `speak` is done once this is sent. `isHeard` turns true only later, when a `channel` message
    // says that this one may publish.
    line.send(JSON.stringify({ type: 'join', token, channelId, uid, visit: this.userId, presence }))
  }

  close(): void {
    this.socket.terminate()
    this.#line?.terminate()
  }

  #ask(op: string, fields: Frame): Promise<Frame> {
    const id = ++this.#lastId
    this.socket.send(JSON.stringify({ id, op, ...fields }))
    // The resolver is stored in the same turn as the sending, and an answer can only arrive in a
    // later one, so none comes too early.
    return new Promise((done) => this.#answers.set(id, done))
  }

  #receive(frame: Frame): void {
    if (frame.push === 'entries') {
      // Pushed entries win over those already here and the rest stay: `a=1, b=2` with a push of
      // `b=3` gives `a=1, b=3`.
      this.entries = new Map([...this.entries, ...Object.entries(frame.entries as Frame)])
    } else if (frame.push === 'messages') {
      for (const { message } of frame.items as { message: ImMessage }[]) {
        const event = parseLiveRoomChatroomEventMessage(message)
        // Messages that the app's parser makes no event of are left out.
        if (event) this.events.push(event)
      }
    } else this.#answers.get(frame.id as number)?.(frame)
  }
}
