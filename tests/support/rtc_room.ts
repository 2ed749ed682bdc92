import { afterEach, beforeAll, inject } from 'vitest'
import { Accounts } from '../../sandbox/accounts/accounts'
import type { Sandbox } from '../../sandbox/core/sandbox'
import { RtcChannels } from '../../sandbox/rtc/rtc_channels'
import { RtcTokens } from '../../sandbox/rtc/rtc_tokens'
import { AgoraService } from './agora/agora_service'
import { useBackEnd } from './back_end'
import type * as Phone from './rtc_phone'
import { useWorkbench, type Window } from './workbench'

export interface Entry {
  readonly mayPublish?: boolean
  /** What the client tries; what it may when left out. */
  readonly publishes?: boolean
  readonly ttlMs?: number
}

let count = 0

/** Who decides who is heard in which channel. */
const channelsOf = {
  sandbox: (sandbox: Sandbox) => sandbox.service(RtcChannels),
  agora: (sandbox: Sandbox) => sandbox.service(AgoraService),
}

/** RTC channels whose members are real windows. Call at the top of a file. */
export function useRtcRooms(service: Phone.RtcService) {
  const bench = useWorkbench()
  const backEnd = useBackEnd({ otherPorts: [Number(new URL(inject('workbench')).port)] })
  beforeAll(() => void channelsOf[service](backEnd.sandbox))
  const windows: Window[] = []
  afterEach(() => Promise.all(windows.splice(0).map(({ page }) => page.close())))

  const use = <Result, Argument = undefined>(
    window: Window,
    work: (phone: typeof Phone, argument: Argument) => Result | Promise<Result>,
    argument?: Argument,
  ) => window.use('/tests/support/rtc_phone.ts', work, argument)

  const join = async (ticket: Omit<Phone.Ticket, 'origin' | 'service'>) => {
    const window = await bench.open()
    windows.push(window)
    await use(window, (phone, ticket) => phone.join(ticket), { ...ticket, service, origin: backEnd.origin })
    return window
  }

  return {
    /** Runs a function in a member's window. */
    use,
    /** Two residents in a video call, with what the back end gave to each. */
    async call() {
      const [caller, callee] = backEnd.sandbox.service(Accounts).all()
      let channelId: string | undefined
      const members: { readonly window: Window; readonly uid: number }[] = []
      for (const [as, targetUserId] of [
        [caller?.userId, callee?.userId],
        [callee?.userId, caller?.userId],
      ]) {
        const body = { targetUserId, callType: 'VIDEO', channelId }
        const { data } = await backEnd.call('POST', '/api/v1/rtc/agora/call-token', { as, body })
        channelId = data.agoraChannelId as string
        const { agoraUid: uid, agoraRtcToken: token } = data
        members.push({ uid, window: await join({ channelId, uid, token, publishes: true, withVideo: true }) })
      }
      return members
    },
    open() {
      const channelId = `room-${++count}`
      const tokens = backEnd.sandbox.service(RtcTokens)
      const channels = channelsOf[service](backEnd.sandbox)
      const issue = (userId: string, { mayPublish = true, ttlMs }: Entry = {}) =>
        tokens.issue({ channelId, userId, mayPublish, ttlMs })
      return {
        channels,
        channelId,
        uidOf: (userId: string) => tokens.uidOf(userId),
        issue,
        enter: async (userId: string, entry: Entry = {}) => {
          const { token, uid } = issue(userId, entry)
          const { mayPublish = true, publishes = mayPublish } = entry
          return join({ channelId, uid, token, publishes })
        },
      }
    },
  }
}
