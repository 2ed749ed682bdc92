import { ImService } from '../../sandbox/im/im_service'
import { ImCallMessageContent } from '../../src/model/im/im_call_message_content'
import { ImMessageIdentifier } from '../../src/model/im/im_identifiers'
import type { NearTown } from '../support/near/near_town'
import type { CallerPhone } from './caller_phone'
import type { CallerWindow } from './caller_window'

const windowsOf = (phones: readonly CallerPhone[]) => phones.flatMap(({ windows }) => windows)

/** What can't be right at any moment: a call that nobody sees, or something that is on without one. */
export const oddities = (phones: readonly CallerPhone[]): readonly string[] =>
  windowsOf(phones).flatMap(({ call, busy, page: { name } }) => {
    if (!call) return busy.map((thing) => `${name} has no call, but its ${thing}`)
    const isSeen = busy.includes('page') || busy.includes('card')
    return isSeen && busy.includes('claim') ? [] : [`${name} has a call with nothing but ${busy}`]
  })

/** How the same call stands for the other one, in each window that has it. */
const otherSides = ({ call, phone }: CallerWindow, phones: readonly CallerPhone[]) =>
  windowsOf(phones).flatMap((other) =>
    other.call?.callId === call?.callId && other.phone.userId !== phone.userId ? other.call!.phase : [],
  )

/** The calls in which two people talk now. */
export const talksOn = (phones: readonly CallerPhone[]): readonly string[] =>
  windowsOf(phones).flatMap((window) => {
    const isTalk = window.call?.phase === 'connected' && otherSides(window, phones).includes('connected')
    return isTalk ? window.call!.callId : []
  })

/** Who rings for nobody, calls nobody or talks to nobody, though every line has been good for a while. */
export function loneCalls(phones: readonly CallerPhone[]): readonly string[] {
  const isLone = (window: CallerWindow) => {
    const { callId, isInviteSent, peerUserId, phase } = window.call!
    const others = otherSides(window, phones)
    if (others.length > 0) return others.includes('connected') !== (phase === 'connected')
    const isThere = phones.some((phone) => phone.userId === peerUserId && phone.account && phone.window)
    const isAbandoned = phones.some(({ abandonedCallIds }) => abandonedCallIds.has(callId))
    return !isAbandoned && (phase !== 'outgoing' || (isInviteSent && isThere))
  }
  return windowsOf(phones)
    .filter((window) => window.call && isLone(window))
    .map(({ call, page }) => `${page.name} is ${call?.phase} alone`)
}

/** What the chats say of calls, as the service has it. */
export function cardsOf(userId: string, { sandbox }: NearTown): readonly ImCallMessageContent[] {
  const { conversations } = sandbox.service(ImService)
  return conversations
    .received(userId)
    .filter(({ content }) => content.messageIdentifier === ImMessageIdentifier.callSummary)
    .map(({ content }) => ImCallMessageContent.fromJson(content.fields as Readonly<Record<string, unknown>>))
}
