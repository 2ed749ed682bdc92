import type { ClientRole, ConnectionState, IAgoraRTCClient, ILocalVideoTrack } from 'agora-rtc-sdk-ng'
import { type Clock, systemClock } from '../../../src/platform/clock/clock'
import type { AgoraKit } from '../../../src/platform/rtc/agora/agora_rtc_stay'
import type { AgoraCarrier, AgoraCarrierOptions } from './agora_lines'
import type { AgoraNews } from './agora_service'
import { FakeAgoraConnection, type FakeAgoraConnectionOwner, type Visit } from './fake_agora_connection'
import { AgoraFault } from './fake_agora_link'
import { FakeAgoraOthers } from './fake_agora_others'
import { FakeAgoraOutput, LocalTrack } from './fake_agora_output'

export interface FakeAgoraOptions {
  /** To `AgoraService`. */
  readonly openSocket: () => WebSocket
  readonly openCarrier: (options: AgoraCarrierOptions) => AgoraCarrier
  readonly clock?: Clock
}

/**
 * A page's kit, written after the code of Agora's own (4.24) and as strict: its methods, events and refusals, also while a
 * connection comes back. It runs in a real page and in Node.js, whose differences come in as options.
 */
export function fakeAgora(options: FakeAgoraOptions): AgoraKit {
  const inside = new Set<string>()
  const localTrack = ({ mediaStreamTrack }: { mediaStreamTrack: MediaStreamTrack }) =>
    new LocalTrack(mediaStreamTrack) as unknown as ILocalVideoTrack
  return {
    createClient: ({ mode }) => {
      const client: UsedClient = new Client(mode, options, inside)
      return client as IAgoraRTCClient
    },
    createCustomAudioTrack: localTrack as never,
    createCustomVideoTrack: localTrack,
  }
}

type UsedClient = Pick<
  IAgoraRTCClient,
  | 'mode'
  | 'role'
  | 'remoteUsers'
  | 'on'
  | 'join'
  | 'leave'
  | 'publish'
  | 'unpublish'
  | 'subscribe'
  | 'unsubscribe'
  | 'setClientRole'
  | 'renewToken'
>

/** What there is only during a stay. */
interface Stay {
  readonly output: FakeAgoraOutput
  readonly others: FakeAgoraOthers
  close(): void
}

const qualityEveryMs = 2_000

class Client implements UsedClient, FakeAgoraConnectionOwner {
  role: ClientRole
  readonly #clock: Clock
  readonly #connection: FakeAgoraConnection
  readonly #listeners: [event: string, listener: (...told: unknown[]) => void][] = []
  #stay: Stay | undefined

  constructor(
    readonly mode: IAgoraRTCClient['mode'],
    private readonly options: FakeAgoraOptions,
    inside: Set<string>,
  ) {
    this.role = mode === 'live' ? 'audience' : 'host'
    this.#clock = options.clock ?? systemClock
    this.#connection = new FakeAgoraConnection(this, options.openSocket, this.#clock, inside)
  }

  get remoteUsers(): IAgoraRTCClient['remoteUsers'] {
    return [...(this.#stay?.others.users ?? [])]
  }

  on = (event: string, listener: unknown) => void this.#listeners.push([event, listener as () => void])

  readonly #emit = (event: string, ...told: unknown[]): void => {
    for (const [name, listener] of this.#listeners) if (name === event) listener(...told)
  }

  async join(_appId: string, channelId: string, token: string | null, uid?: number | string | null) {
    await this.#connection.join(channelId, token ?? '', Number(uid), (visit) => this.#begin(visit))
    return Number(uid)
  }

  #begin({ channelId, uid }: Visit): void {
    const connection = this.#connection
    const carrier = this.options.openCarrier({
      channelId,
      uid,
      withVideo: this.mode === 'rtc',
      say: (to, signal) => connection.say({ op: 'signal', uid: to, signal }),
    })
    const others = new FakeAgoraOthers(connection, carrier, this.#clock, this.#emit)
    const stopReports = this.#clock.every(qualityEveryMs, () => {
      const { quality } = connection
      this.#emit('network-quality', { uplinkNetworkQuality: quality, downlinkNetworkQuality: quality })
    })
    const close = () => {
      stopReports()
      others.close()
      carrier.close()
    }
    this.#stay = { output: new FakeAgoraOutput(connection, carrier), others, close }
  }

  leave(): Promise<void> {
    return this.#connection.leave()
  }

  onEnd(): void {
    this.#stay?.close()
    this.#stay = undefined
  }

  onTokenOver(): void {
    this.#emit('token-privilege-did-expire')
  }

  onState(state: ConnectionState, before: ConnectionState, reason?: string): void {
    const { output, others } = this.#stay ?? {}
    if (state === 'RECONNECTING') {
      output?.onLost()
      others?.onLost()
    }
    this.#emit('connection-state-change', state, before, reason)
    if (state === 'CONNECTED') {
      output?.onConnected()
      others?.onConnected()
    }
  }

  onNews(news: AgoraNews): void {
    if (news.news === 'token expires') this.#emit('token-privilege-will-expire')
    else this.#stay?.others.hear(news)
  }

  async setClientRole(role: ClientRole): Promise<void> {
    if (this.mode !== 'live') throw new AgoraFault('INVALID_OPERATION', 'there are no roles')
    if (role === 'audience' && this.#stay?.output.isEmpty === false)
      throw new AgoraFault('INVALID_OPERATION', 'still publishing')
    // While the connection comes back the service isn't told.
    if (this.#connection.state === 'CONNECTED') await this.#connection.ask({ op: 'role', role })
    this.role = role
  }

  get #inside(): Stay {
    this.#connection.assertInside()
    return this.#stay!
  }

  async publish(local: unknown): Promise<never> {
    if (this.role === 'audience') throw new AgoraFault('INVALID_OPERATION', 'audience can not publish')
    return (await this.#inside.output.publish(local as LocalTrack)) as never
  }

  async unpublish(local?: unknown): Promise<void> {
    await this.#inside.output.unpublish(local as LocalTrack)
  }

  async subscribe(user: unknown, kind: string): Promise<never> {
    return (await this.#inside.others.subscribe(user as never, kind as never)) as never
  }

  async unsubscribe(user: unknown, kind?: string): Promise<void> {
    await this.#inside.others.unsubscribe(user as never, kind as never)
  }

  async renewToken(token: string): Promise<void> {
    const { visit } = this.#connection
    if (!visit) throw new AgoraFault('INVALID_OPERATION', 'to be called while in a channel')
    const before = visit.token
    visit.token = token
    try {
      await this.#connection.ask({ op: 'renew', token })
    } catch (cause) {
      visit.token = before
      throw cause
    }
  }
}
