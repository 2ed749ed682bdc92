/*
 * Carries JSON frames over one WebSocket and translates messages between the kit's shape and the
 * sandbox's. After `open`, `ask` sends a request whose reply is matched by id, and `tell` sends a
 * frame without waiting; incoming frames marked `push` go to `onNews`. `toSandbox` and
 * `fromSandbox` share the `kinds` table. A built-in message also carries its whole content in
 * `extra`, from which the way back restores it.
 */
import type { ConversationType, IAReceivedMessage } from '@rongcloud/imlib-next'

export type Frame = Readonly<Record<string, unknown>>
type Content = Readonly<Record<string, unknown>>

/** One socket to the sandbox's service. What has no answer when it closes gets the kit's code for that. */
export class FakeRongcloudLine {
  /**
   * Keyed by the id that `ask` sends. Answered entries stay; calling them again on close changes
   * nothing, as their promises are already settled.
   */
  readonly #requests = new Map<number, (answer: Frame) => void>()
  #lastId = 0

  private constructor(
    private readonly socket: WebSocket,
    onNews: (frame: Frame) => void,
    onClose: (closeCode: number) => void,
  ) {
    socket.onmessage = ({ data }) => {
      const frame: Frame = JSON.parse(data)
      if (frame.push) onNews(frame)
      else this.#requests.get(Number(frame.id))?.(frame)
    }
    // Replaces the handler that `open` set, so a close after opening no longer means that nobody
    // is there.
    socket.onclose = ({ code }) => {
      for (const answer of this.#requests.values()) answer({ code: 30011 })
      onClose(code)
    }
  }

  /** Undefined when nobody is there. */
  static open(
    origin: string,
    onNews: (frame: Frame) => void,
    onClose: (closeCode: number) => void,
  ): Promise<FakeRongcloudLine | undefined> {
    const socket = new WebSocket(`${origin.replace(/^http/, 'ws')}/im`)
    return new Promise((done) => {
      socket.onopen = () => done(new FakeRongcloudLine(socket, onNews, onClose))
      socket.onclose = () => done(undefined)
    })
  }

  tell(frame: Frame): void {
    this.socket.send(JSON.stringify(frame))
  }

  ask(op: string, fields: Frame = {}): Promise<Frame & { readonly code: number }> {
    const id = ++this.#lastId
    // The handler may be stored after sending, because socket events wait until this code has run.
    // `fields` is spread last, so it must not hold an `id` or `op` of its own.
    this.tell({ id, op, ...fields })
    return new Promise((done) => this.#requests.set(id, (answer) => done(answer as Frame & { code: number })))
  }

  close(): void {
    // Without its handler, a close from this side neither calls `onClose` nor answers pending
    // requests.
    this.socket.onclose = null
    this.socket.close()
  }
}

/** The built-in kinds, and where the sandbox looks for what it checks. */
const kinds: readonly (readonly [
  messageType: string,
  objectName: string,
  fields: Readonly<Record<string, string>>,
])[] = [
  ['text', 'RC:TxtMsg', { text: 'content' }],
  ['image', 'RC:ImgMsg', { remote: 'imageUri', thumbnailBase64: 'content' }],
  ['gif', 'RC:GIFMsg', { remote: 'remoteUrl' }],
  ['voice', 'RC:HQVCMsg', { remote: 'remoteUrl', duration: 'duration' }],
]

/** The service carries any content as it is. The sandbox does so with `extra` alone, and with the app's own kinds. */
export function toSandbox(objectName: string, content: Content): Frame {
  const kind = kinds.find(([, name]) => name === objectName)
  if (!kind) return { messageType: 'nativeCustom', messageIdentifier: objectName, fields: content }
  const [messageType, , names] = kind
  // For 'RC:TxtMsg' with `{ content: 'hi' }` this gives `text: 'hi'`, and `extra` becomes
  // `{"content":{"content":"hi"}}`.
  const fields = Object.entries(names).map(([ours, theirs]) => [ours, content[theirs]])
  return { messageType, ...Object.fromEntries(fields), extra: JSON.stringify({ content }) }
}

function contentOf(message: Frame, names: Readonly<Record<string, string>>): Content {
  // Messages not sent through `toSandbox` may lack this wrapper; their content is then rebuilt
  // from the fields, with the names turned round.
  const carried = typeof message.extra === 'string' && JSON.parse(message.extra).content
  if (carried) return carried
  const fields = Object.entries(names).map(([ours, theirs]) => [theirs, message[ours]])
  return { ...Object.fromEntries(fields), extra: message.extra }
}

export function fromSandbox(
  message: Frame,
  isOffLineMessage: boolean,
  isKept: (objectName: string) => boolean,
): IAReceivedMessage {
  const { messageUId, senderUserId, sentTime, targetId, conversationType, direction } = message
  const kind = kinds.find(([messageType]) => messageType === message.messageType)
  const objectName = kind?.[1] ?? String(message.messageIdentifier)
  const content = kind ? contentOf(message, kind[2]) : message.fields
  return {
    conversationType: placeTypes[String(conversationType)],
    targetId,
    messageType: objectName,
    content,
    messageUId,
    senderUserId,
    sentTime,
    messageDirection: direction === 'send' ? 1 : 2,
    isOffLineMessage,
    isPersited: isKept(objectName),
    isCounted: isKept(objectName),
  } as IAReceivedMessage
}

export const placeTypes: Readonly<Record<string, ConversationType>> = { private: 1, chatroom: 4, system: 6 }
