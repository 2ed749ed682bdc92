import type {
  ClientRole,
  IAgoraRTCClient,
  ILocalAudioTrack,
  ILocalTrack,
  ILocalVideoTrack,
} from 'agora-rtc-sdk-ng'
import { logger } from '../../../lib_base/log/x_log'
import { Turns } from '../../../lib_base/util/turns'
import type { SentTracks } from '../rtc_stay'
import type { AgoraKit } from './agora_rtc_stay'

/** A track of this device, and what the kit made of it. */
interface Sent<Local> {
  readonly track: MediaStreamTrack
  readonly local: Local
}

/** What this user sends. The kit takes one change after another. */
export class AgoraSender {
  #wanted: SentTracks & { readonly speaks: boolean } = { speaks: false, audio: undefined, video: undefined }
  #audio: Sent<ILocalAudioTrack> | undefined
  #video: Sent<ILocalVideoTrack> | undefined
  readonly #turns = new Turns()

  constructor(
    private readonly kit: AgoraKit,
    private readonly client: IAgoraRTCClient,
    /** Called when something that is wanted doesn't go out. */
    private readonly onFail: (cause: unknown) => void,
  ) {}

  send(speaks: boolean, { audio, video }: SentTracks): void {
    this.#wanted = { speaks, audio, video }
    // The kit keeps a device on until its own track is closed, however long the rest takes.
    if (this.#audio?.track !== audio) this.#audio?.local.close()
    if (!video) this.#video?.local.close()
    this.#turns.run(() => this.#catchUp()).catch(this.onFail)
  }

  /** To be called with each connection: a role that was taken while the kit came back hasn't reached the service. */
  repeatRole(): void {
    void this.#turns.run(() => this.#tellRole(this.client.role))
  }

  close(): void {
    this.#audio?.local.close()
    this.#video?.local.close()
  }

  async #catchUp(): Promise<void> {
    const { speaks, audio, video } = this.#wanted
    if (speaks) await this.#setRole('host')
    if (this.#audio && this.#audio.track !== audio) {
      await this.#unpublish(this.#audio.local)
      this.#audio = undefined
    }
    if (audio && !this.#audio) {
      const local = this.kit.createCustomAudioTrack({ mediaStreamTrack: audio })
      this.#audio = { track: audio, local }
      await this.client.publish(local)
    }
    await this.#show(video)
    // Only who sends nothing can be one of the audience.
    if (!speaks) await this.#setRole('audience')
  }

  async #show(track: MediaStreamTrack | undefined): Promise<void> {
    const shown = this.#video
    if (shown?.track === track) return
    if (shown && track) {
      // The user has changed cameras. The others see one picture all the time.
      this.#video = { track, local: shown.local }
      await shown.local.replaceTrack(track, true)
      return
    }
    this.#video = undefined
    if (shown) await this.#unpublish(shown.local)
    if (!track) return
    const local = this.kit.createCustomVideoTrack({ mediaStreamTrack: track })
    this.#video = { track, local }
    await this.client.publish(local)
  }

  /** This fails without a connection, when nothing goes out anyway. */
  async #unpublish(local: ILocalTrack): Promise<void> {
    await this.client.unpublish(local).catch((error) => logger.warning(`track can't be taken back: ${error}`))
  }

  async #setRole(role: ClientRole): Promise<void> {
    if (this.client.role !== role) await this.#tellRole(role)
  }

  /** In a call there are no roles. A refused role shows when something is to go out. */
  async #tellRole(role: ClientRole): Promise<void> {
    if (this.client.mode !== 'live') return
    await this.client
      .setClientRole(role)
      .catch((error) => logger.warning(`role ${role} isn't given: ${error}`))
  }
}
