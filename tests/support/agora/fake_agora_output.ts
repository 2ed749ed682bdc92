import type { ILocalVideoTrack } from 'agora-rtc-sdk-ng'
import { Turns } from '../../../src/lib_base/util/turns'
import type { MediaKind } from '../../../src/platform/rtc/rtc_stay'
import type { AgoraCarrier } from './agora_lines'
import type { FakeAgoraConnection } from './fake_agora_connection'
import { isFault, lineLost } from './fake_agora_link'

/** A track of this device, as the kit publishes it. */
export class LocalTrack implements Pick<ILocalVideoTrack, 'close' | 'replaceTrack'> {
  onReplaced = () => {}
  readonly kind: MediaKind
  /** The kit measures with it how loud the sound is. It keeps the microphone on, too. */
  readonly #copy: MediaStreamTrack | undefined

  constructor(public media: MediaStreamTrack) {
    this.kind = media.kind as MediaKind
    if (this.kind === 'audio') this.#copy = media.clone()
  }

  close(): void {
    this.media.stop()
    this.#copy?.stop()
  }

  async replaceTrack(track: MediaStreamTrack, stopOldTrack: boolean): Promise<void> {
    if (stopOldTrack) this.media.stop()
    this.media = track
    this.onReplaced()
  }
}

/** What a client publishes in one stay. */
export class FakeAgoraOutput {
  readonly #published = new Set<LocalTrack>()
  /** What goes out again as soon as there is a connection. */
  readonly #pending = new Set<LocalTrack>()
  readonly #turns = new Turns()

  constructor(
    private readonly connection: FakeAgoraConnection,
    private readonly carrier: AgoraCarrier,
  ) {}

  get isEmpty(): boolean {
    return this.#published.size + this.#pending.size === 0
  }

  publish(local: LocalTrack): Promise<void> {
    return this.#turns.run(async () => {
      const { connection, carrier } = this
      connection.assertInside()
      this.#pending.add(local)
      if (connection.state !== 'CONNECTED') return
      this.#pending.delete(local)
      this.#published.add(local)
      const { kind } = local
      local.onReplaced = () => carrier.send(kind, local.media)
      local.onReplaced()
      try {
        await connection.ask({ op: 'publish', kind }, true)
      } catch (cause) {
        this.#published.delete(local)
        if (!isFault(cause, lineLost)) throw cause
        this.#pending.add(local)
      }
    })
  }

  unpublish(local: LocalTrack): Promise<void> {
    return this.#turns.run(async () => {
      this.#pending.delete(local)
      if (!this.#published.delete(local)) return
      const { kind } = local
      this.carrier.send(kind, undefined)
      await this.connection.ask({ op: 'unpublish', kind }, true).catch(() => {})
    })
  }

  onLost(): void {
    for (const local of this.#published) this.#pending.add(local)
    this.#published.clear()
  }

  onConnected(): void {
    const again = [...this.#pending]
    this.#pending.clear()
    for (const local of again) this.publish(local).catch(() => {})
  }
}
