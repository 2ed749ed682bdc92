/** The account that notices come from. Nobody signs in to it or writes to it. */
export const SYSTEM = 'VT_SYS_001'
export const systemProfile = {
  userId: SYSTEM,
  nickname: '系统通知',
  avatar: '/media/avatars/system.webp',
  gender: 'UNKNOWN',
  roles: [],
}

/** What a message says, in the form in which apps read it. */
export type Content = { readonly messageType: string } & Readonly<Record<string, unknown>>

export interface Message {
  readonly uid: string
  readonly from: string
  /** A user, or a chatroom. */
  readonly to: string
  /** Epoch milliseconds, never the same for two messages between people. */
  readonly time: number
  readonly content: Content
  /** The id that the sender's device gave the message. */
  readonly key?: string
}

export const custom = (messageIdentifier: string, fields: object): Content => ({
  messageType: 'nativeCustom',
  messageIdentifier,
  fields,
})

/** Signals and commands count for the moment: no history keeps them and no one counts them as unread. */
const transient = ['VT:CallSignal', 'KQ:LogUploadCommand', 'VT:LiveRoomEvent']
export const isKept = ({ content }: Message): boolean =>
  !transient.includes(String(content.messageIdentifier))

/** Whoever is silenced or blocked while a call is on can still end it. */
export const endsCall = ({ messageIdentifier, fields }: Content): boolean =>
  messageIdentifier === 'VT:CallSignal' &&
  ['reject', 'cancel', 'end', 'busy'].includes(String((fields as { type?: unknown } | undefined)?.type))

export const typeOf = (peer: string): string => (peer === SYSTEM ? 'system' : 'private')
export const peerOf = (message: Message, userId: string): string =>
  message.from === userId ? message.to : message.from
