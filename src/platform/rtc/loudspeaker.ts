import { RtcError } from './rtc_engine'

const earpieces = /earpiece|headset|headphone|听筒|耳机/i

/** Plays the sound of the other members. */
export class Loudspeaker {
  readonly #players = new Map<number, HTMLAudioElement>()
  #outputId = ''
  /** A browser plays no sound before the page has been touched. */
  readonly #playAll = () => {
    for (const player of this.#players.values()) void player.play().catch(() => {})
  }

  constructor() {
    document.addEventListener('click', this.#playAll, true)
  }

  play(uid: number, track: MediaStreamTrack): void {
    this.stop(uid)
    const player = new Audio()
    this.#players.set(uid, player)
    player.srcObject = new MediaStream([track])
    if (this.#outputId !== '') void player.setSinkId?.(this.#outputId).catch(() => {})
    void player.play().catch(() => {})
  }

  stop(uid: number): void {
    const player = this.#players.get(uid)
    if (player) player.srcObject = null
    this.#players.delete(uid)
  }

  /** The loudspeaker is the browser's own output. Only another device can stand for the earpiece. */
  async useEarpiece(isWanted: boolean): Promise<void> {
    const devices = isWanted ? await navigator.mediaDevices.enumerateDevices() : []
    const earpiece = devices.find(({ kind, label }) => kind === 'audiooutput' && earpieces.test(label))
    if (isWanted && !earpiece) throw new RtcError('outputUnavailable')
    this.#outputId = earpiece?.deviceId ?? ''
    for (const player of this.#players.values()) await player.setSinkId?.(this.#outputId)
  }

  close(): void {
    document.removeEventListener('click', this.#playAll, true)
    for (const uid of [...this.#players.keys()]) this.stop(uid)
  }
}
