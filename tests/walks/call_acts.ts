import type { CallerPhone } from './caller_phone'
import type { CallerWindow } from './caller_window'
import type { Acts } from './walks'

export interface CallDoing {
  readonly phone: CallerPhone
  /** Undefined while the app is closed. */
  readonly window: CallerWindow | undefined
  /** Somebody else, by their ID. */
  readonly other: string
}

/** What people do with their calls and phones. */
export const callActs = {
  calls: [10, ({ window, other }) => window?.place(other, 'audio')],
  'calls with pictures': [5, ({ window, other }) => window?.place(other, 'video')],
  'answers or calls': [
    60,
    ({ window, other }) => {
      if (window?.call) window.withCall((call) => call.answer())
      else window?.place(other, 'audio')
    },
  ],
  'hangs up': [10, ({ window }) => window?.withCall((call) => call.hangUp())],
  minimises: [
    3,
    ({ window }) => window?.withCall((call) => call.phase !== 'incoming' && call.window.minimize()),
  ],
  restores: [3, ({ window }) => window?.withCall((call) => call.window.restore())],
  'switches the microphone': [
    3,
    ({ window }) => window?.withCall((call) => call.phase === 'connected' && call.media.toggleMicrophone()),
  ],
  'opens home': [1, ({ window }) => window?.run(() => window.page.navigator.replaceAll('/home'))],
  'enters a room': [2, ({ window }) => window?.media.claimLiveRoom('room')],
  'leaves the room': [4, ({ window }) => window?.media.releaseLiveRoom('room')],

  'loses the line': [4, ({ phone }) => phone.line.set('cut')],
  'loses the network': [2, ({ phone }) => phone.setNetwork(false)],
  'hears nothing any more': [3, ({ phone }) => phone.line.set('dead')],
  'has a line again': [16, ({ phone }) => phone.setNetwork(true)],

  'turns away': [2, ({ window }) => window?.look('hidden')],
  'looks again': [4, ({ window }) => window?.look('resumed')],
  'loads the app anew': [3, ({ phone, window }) => window?.leave().then(() => phone.startAnew())],
  'finds that the phone has ended the app': [
    1,
    ({ phone, window }) => {
      window?.vanish()
      phone.startAnew()
    },
  ],
  'opens another window': [2, ({ phone }) => phone.windows.length === 1 && phone.openWindow()],
  'closes a window': [2, ({ phone, window }) => phone.windows.length > 1 && window?.leave()],
  'turns to the other window': [
    4,
    ({ phone, window }) => phone.windows.find((other) => other !== window)?.page.focus(),
  ],
  'signs in': [5, ({ phone }) => phone.account || phone.signIn()],
  'signs out': [1, ({ phone }) => phone.signOut()],
} as const satisfies Acts<CallDoing>
