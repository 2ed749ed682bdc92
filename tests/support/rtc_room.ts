import { afterEach, inject } from 'vitest'
import { RtcChannels } from '../../sandbox/rtc/rtc_channels'
import { RtcTokens } from '../../sandbox/rtc/rtc_tokens'
import { useBackEnd } from './back_end'
import type * as Phone from './rtc_phone'
import { useWorkbench, type Window } from './workbench'

export interface Entry {
  readonly mayPublish?: boolean
  /** What the client tries; what it may when left out. */
  readonly publishes?: boolean
  readonly withVideo?: boolean
  readonly ttlMs?: number
}

let count = 0

/** RTC channels whose members are real windows. Call at the top of a file. */
export function useRtcRooms() {
  const bench = useWorkbench()
  const backEnd = useBackEnd({ otherPorts: [Number(new URL(inject('workbench')).port)] })
  const windows: Window[] = []
  afterEach(() => Promise.all(windows.splice(0).map(({ page }) => page.close())))

  const use = <Result, Argument = undefined>(
    window: Window,
    work: (phone: typeof Phone, argument: Argument) => Result | Promise<Result>,
    argument?: Argument,
  ) => window.use('/tests/support/rtc_phone.ts', work, argument)

  return {
    /** Runs a function in a member's window. */
    use,
    open() {
      const channelId = `room-${++count}`
      const tokens = backEnd.sandbox.service(RtcTokens)
      const channels = backEnd.sandbox.service(RtcChannels)
      const issue = (userId: string, { mayPublish = true, ttlMs }: Entry = {}) =>
        tokens.issue({ channelId, userId, mayPublish, ttlMs })
      return {
        channels,
        channelId,
        uidOf: (userId: string) => tokens.uidOf(userId),
        issue,
        enter: async (userId: string, entry: Entry = {}) => {
          const window = await bench.open()
          windows.push(window)
          const { token, uid } = issue(userId, entry)
          const { mayPublish = true, publishes = mayPublish, withVideo } = entry
          const ticket = { origin: backEnd.origin, channelId, uid, token, publishes, withVideo }
          await use(window, (phone, ticket) => phone.join(ticket), ticket)
          return window
        },
      }
    },
  }
}
