import { type Clock, systemClock } from '../../clock/clock'
import { fetchEngine, type HttpEngine } from '../../http/http_engine'
import {
  type ImDelivery,
  type ImEntries,
  type ImGreeting,
  type ImNewStart,
  ImRefusal,
  type ImServedMessage,
  type ImTransport,
  type ImTransportOwner,
  noAnswer,
  uploadLimitMs,
} from '../engine/im_transport'
import type { ImEntriesOperation } from '../im_sdk'
import { type ImAsk, type ImFrame, ImLink, type ImLinkOwner } from './im_link'

/** How the service says why it ended a connection. */
const closeCodes = { kicked: 4001, replaced: 4002 }

export interface LocalTransportOptions {
  readonly naviServer: string
  readonly fileServer: string
  readonly openSocket?: (url: string) => WebSocket
  readonly clock?: Clock
  readonly http?: HttpEngine
}

/** The way to the sandbox's service: frames of JSON over one socket, and files by HTTP. */
export class LocalTransport implements ImTransport, ImLinkOwner {
  readonly #link: ImLink
  readonly #fileServer: string
  readonly #http: HttpEngine

  constructor(
    private readonly token: string,
    private readonly owner: ImTransportOwner,
    { naviServer, fileServer, openSocket, clock = systemClock, http = fetchEngine }: LocalTransportOptions,
  ) {
    this.#link = new ImLink(`${naviServer.replace(/^http/, 'ws')}/im`, this, openSocket, clock)
    this.#fileServer = fileServer
    this.#http = http
  }

  get isOpen(): boolean {
    return this.#link.isOpen
  }
  get isStopped(): boolean {
    return this.#link.isStopped
  }
  check(): Promise<void> {
    return this.#link.check()
  }
  async stop(): Promise<void> {
    this.#link.stop()
  }
  /** The service ends the older connection of a device by itself. */
  async makeWay(): Promise<void> {}

  // What the link tells

  greet(ask: ImAsk): Promise<boolean> {
    const greeting: ImGreeting = {
      connect: async () => {
        const { code, userId } = await ask('connect', { token: this.token })
        return { code, userId: String(userId) }
      },
      mark: async (mark) => (await ask('mark', { ...mark })).code !== noAnswer,
      sync: async ({ store, seq }) => newStart(await ask('sync', { store, seq })),
    }
    return this.owner.greet(greeting)
  }

  onOpen(): void {
    this.owner.onOpen(false)
  }

  onLost(closeCode: number): 'retry' | 'rest' {
    if (closeCode === closeCodes.kicked) this.owner.onRefused(ImRefusal.kicked)
    else if (closeCode === closeCodes.replaced) this.owner.onReplaced()
    else {
      this.owner.onLost()
      return 'retry'
    }
    return 'rest'
  }

  onNews(frame: ImFrame): void {
    if (frame.push === 'messages') this.owner.onDeliveries(frame.items as readonly ImDelivery[])
    if (frame.push !== 'entries') return
    const { operation, roomId, entries } = frame
    this.owner.onEntries(operation as ImEntriesOperation, String(roomId), entries as ImEntries)
  }

  // Requests

  async reach(): Promise<boolean> {
    return (await this.#link.ask('ping')).code !== noAnswer
  }

  send: ImTransport['send'] = async ({ key, message: { targetId }, content }, limitMs) => {
    const { code, messageUId, sentTime } = await this.#link.ask(
      'send',
      { targetId, key, message: content },
      limitMs,
    )
    return code === 0 ? { code, messageUId: String(messageUId), sentTime: Number(sentTime) } : { code }
  }

  async upload(file: Blob): Promise<string | undefined> {
    const { body } = await this.#http.send({
      method: 'POST',
      url: `${this.#fileServer}/media/im`,
      headers: { 'Content-Type': file.type, 'X-Im-Token': this.token },
      body: file,
      timeoutMs: uploadLimitMs(file),
    })
    const { code, data } = JSON.parse(body)
    return code === 0 ? String(data.path) : undefined
  }

  acknowledge(seq: number): void {
    this.#link.tell({ op: 'ack', seq })
  }

  history: ImTransport['history'] = async ({ targetId }, before, count, limitMs) => {
    const answer = await this.#link.ask('history', { targetId, before, count }, limitMs)
    if (answer.code !== 0) return undefined
    const messages = answer.messages as readonly ImServedMessage[]
    return { messages, isLast: messages.length < count }
  }

  mark: ImTransport['mark'] = async (mark) =>
    (await this.#link.askOnce('mark', { ...mark })).code !== noAnswer

  join: ImTransport['join'] = async (roomId, limitMs) =>
    (await this.#link.ask('join', { roomId }, limitMs)).code

  leave: ImTransport['leave'] = async (roomId, limitMs) =>
    (await this.#link.ask('leave', { roomId }, limitMs)).code

  entries: ImTransport['entries'] = async (roomId, limitMs) => {
    const { code, entries } = await this.#link.ask('entries', { roomId }, limitMs)
    return { code, entries: entries as ImEntries | undefined }
  }
}

/** The service doesn't know the device's store, or has served another one since. */
function newStart({ store, time, conversations }: ImFrame): ImNewStart | undefined {
  if (!store) return undefined
  return {
    sync: { store: String(store), seq: 0, completeFrom: Number(time) },
    conversations: conversations as ImNewStart['conversations'],
  }
}
