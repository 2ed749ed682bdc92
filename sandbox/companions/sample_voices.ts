import { RawReply } from '../core/api'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'

const RATE = 16_000
const TUNES = 12
const secondsOf = (tune: number) => 7 + (tune % 8)

/** Nobody speaks for the residents, so they hum: each a tune, and women higher than men. */
export function sampleVoice(userId: string, gender: string) {
  const tune = Number(userId) % TUNES
  const pitch = gender === 'MALE' ? 'low' : 'high'
  return { voiceUrl: `/media/voices/${pitch}-${tune}.wav`, voiceSeconds: secondsOf(tune) }
}

export function serveVoices({ api }: Sandbox): void {
  const headers = { 'Content-Type': 'audio/wav', 'Cache-Control': 'public, max-age=2592000' }
  api.guest('GET', '/media/voices/:pitch-:tune.wav', ({ params }) => {
    const tune = Number(params.tune) % TUNES || 0
    return new RawReply(wave(hum(tune, params.pitch === 'low' ? 147 : 294)), headers)
  })
}

/** In half tones above the lowest. */
const scale = [0, 2, 4, 7, 9, 12]
/** What a closed mouth lets through, from the tone itself upwards. */
const overtones = [1, 0.5, 0.22, 0.08, 0.03]

function hum(tune: number, lowest: number): Int16Array {
  const seconds = secondsOf(tune)
  const samples = new Int16Array(seconds * RATE)
  let phase = 0
  let tone = lowest
  for (const { step, from, to } of notesOf(new Dice(tune * 97 + 1), seconds)) {
    const wanted = lowest * 2 ** ((scale[step] ?? 0) / 12)
    const [start, end] = [from * RATE, to * RATE]
    for (let at = start; at < end; at++) {
      // A voice slides from one tone to the next, and trembles a little.
      tone += (wanted - tone) * 0.0012
      phase += ((2 * Math.PI * tone) / RATE) * (1 + 0.006 * Math.sin((at / RATE) * 34))
      const loudness = 9000 * Math.min(1, (at - start) / 1200, (end - at) / 2400)
      samples[at] =
        loudness * overtones.reduce((sum, part, over) => sum + part * Math.sin(phase * (over + 1)), 0)
    }
  }
  return samples
}

interface Note {
  /** The index in `scale`. */
  readonly step: number
  /** In seconds. */
  readonly from: number
  readonly to: number
}

/** No note is far from the one before, and the last is the lowest and the longest. */
function notesOf(dice: Dice, seconds: number): readonly Note[] {
  const notes: Note[] = []
  const last = seconds - 2
  let step = dice.roll(0, 3)
  for (let from = 0, to = 0; from < last; from = to) {
    to = Math.min(last, from + dice.pick([0.5, 0.5, 1]))
    notes.push({ step, from, to })
    step = Math.max(0, Math.min(scale.length - 1, step + dice.pick([-2, -1, 1, 2])))
  }
  return [...notes, { step: 0, from: last, to: seconds }]
}

/** The samples as a WAV file, which every player knows. */
function wave(samples: Int16Array): Buffer {
  const size = samples.byteLength
  const format = [16, 0x1_0001, RATE, RATE * 2, 0x10_0002]
  const head = Buffer.concat([
    Buffer.from('RIFF'),
    new Uint8Array(Uint32Array.of(36 + size).buffer),
    Buffer.from('WAVEfmt '),
    new Uint8Array(Uint32Array.from(format).buffer),
    Buffer.from('data'),
    new Uint8Array(Uint32Array.of(size).buffer),
  ])
  return Buffer.concat([head, new Uint8Array(samples.buffer)])
}
