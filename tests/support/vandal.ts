import type { IncomingMessage } from 'node:http'
import { Companions } from '../../sandbox/companions/companions'
import { ApiError } from '../../sandbox/core/api'
import { readClientContent } from '../../sandbox/im/client_content'
import { ImService } from '../../sandbox/im/im_service'
import { InviteOrders } from '../../sandbox/invite_orders/invite_orders'
import { Orders } from '../../sandbox/orders/orders'
import { Posts } from '../../sandbox/posts/posts'
import { Rooms } from '../../sandbox/rooms/rooms'
import { type Fields, type Sender, usualFields } from './usual_fields'
import { vastPng } from './vast_png'

/** What no form of the app sends. Nothing is longer than a request may be. */
const endless = [
  '\u0301',
  '）',
  '\u0e33',
  '🏻',
  'a\u0301',
  'x',
  '汉',
  '[微笑]',
  '\n',
  '\u202e',
  '<b>',
  '. ',
].map((piece) => `a${piece.repeat(90_000 / Buffer.byteLength(piece))}`)
const strange: readonly unknown[] = [
  ...[-1, 0, 0.5, 1e9, 1e308, Number.MAX_SAFE_INTEGER, null, true, {}, [], [[[]]], '', ' ', '-1', '1e999'],
  ...['null', '\ud800', '__proto__', 'constructor', '../../x', 'http://10.0.0.1/a.png'],
  Array.from({ length: 2000 }, (_, at) => String(at)),
  Array.from({ length: 500 }, () => ({ url: 'x', name: 'x', id: 'x' })),
]

/** Small enough for a message, and takes a gigabyte to draw. */
const thumbnail = vastPng(16_000, 16_000).toString('base64')

/** Requests that nobody makes here: they would end the sender's own part, or put the others out. */
const spared = /\/(auth|user\/logoff|users\/youth-mode|users\/blacklist|users\/kick|social\/blacklist)\b/

/** Somebody who sends whatever they like, by every way that leads into the back end. */
export class Vandal {
  readonly #usual: Fields
  /** Each request has one field at most that makes no sense: the back end would look no further. */
  #isDone = false

  constructor(private readonly sender: Sender) {
    this.#usual = usualFields(sender, (name) => this.#valueOf(name))
  }

  #valueOf(name: string): unknown {
    return this.#perhaps(() => this.#usual[name]?.())
  }

  #perhaps(usual: () => unknown): unknown {
    const { dice } = this.sender
    if (this.#isDone || dice.roll(0, 2) > 0) return usual()
    this.#isDone = true
    return dice.pick(dice.pick([endless, strange]))
  }

  /** Asks an endpoint for something; whatever field it reads is there. Gives what went wrong: a refusal is right. */
  request(): string | undefined {
    const { sandbox, dice, userId } = this.sender
    const { api, world } = sandbox
    const open = api.endpoints.filter(
      ({ method, path }) => method !== 'GET' && path.startsWith('/api/v1/') && !spared.test(path),
    )
    const { method, path } = dice.pick(open)
    const address = path.replace(/:\w+/g, (name) => this.#idIn(path, name))
    const given: Record<string, unknown> = {}
    const body = new Proxy(given, {
      get: (_, name: string) => {
        if (!Object.hasOwn(given, name)) given[name] = this.#valueOf(name)
        return given[name]
      },
    })
    this.#isDone = false
    const request = { headers: {} } as IncomingMessage
    const start = performance.now()
    try {
      world.transaction(() =>
        api.find(method, address)?.(
          { query: {}, body, request, origin: '' },
          { userId, deviceId: 'phone', token: '' },
        ),
      )
    } catch (error) {
      if (!(error instanceof ApiError)) return `${method} ${path}: ${(error as Error).stack} ${short(given)}`
    }
    const took = Math.round(performance.now() - start)
    return took > 500 ? `${method} ${path} took ${took} ms: ${short(given)}` : undefined
  }

  #idIn(path: string, name: string): string {
    const { sandbox, dice, userId, otherId } = this.sender
    const rooms = sandbox.service(Rooms).all()
    const orders = sandbox.service(Orders)
    const things: Readonly<Record<string, readonly { readonly id: string }[]>> = {
      dynamics: sandbox.service(Posts).all().slice(-20),
      'live-rooms': [...rooms.slice(0, 1), ...rooms.filter((room) => room.ownerUserId === userId)],
      'invite-orders': sandbox.service(InviteOrders).open(),
      'service-orders': [...orders.of(userId, 'buyer'), ...orders.of(userId, 'companion')],
      companions: sandbox.service(Companions).publishedSkillsOf(userId).slice(0, 1),
    }
    if (name !== ':id') return otherId
    return dice.pick(things[path.split('/')[3] ?? ''] ?? [])?.id ?? '1'
  }

  /** Writes to the other one. Nobody is rung up: that page would hide all others. */
  message(): void {
    const { sandbox, dice, userId, otherId } = this.sender
    this.#isDone = false
    const perhaps = (usual: unknown) => this.#perhaps(() => usual)
    const content = readClientContent({
      messageType: dice.pick(['text', 'image', 'gif', 'voice', 'nativeCustom']),
      text: perhaps('在吗'),
      remote: '/media/im/gone.png',
      thumbnailBase64: perhaps(dice.pick(['', thumbnail])),
      thumbnailWidth: perhaps(200),
      thumbnailHeight: perhaps(100),
      width: perhaps(200),
      height: perhaps(100),
      duration: perhaps(3),
      extra: perhaps(undefined),
      messageIdentifier: dice.pick(['KQ:CallSummary', 'KQ:SysNotify', 'VT:CallSignal']),
      fields: {
        bizType: 'LIVE_ROOM_INVITE',
        content: perhaps('来玩'),
        button: { text: perhaps('进入'), path: perhaps('/live-room?roomId=1') },
        extra: perhaps({}),
        callId: perhaps('1'),
        outcome: perhaps(0),
        durationSeconds: perhaps(60),
        mediaMode: perhaps('audio'),
        sentAtMillis: perhaps(1),
      },
    })
    const im = sandbox.service(ImService)
    const key = String(dice.roll(1, 1e9))
    sandbox.world.transaction(() => im.sendFromClient(userId, otherId, key, content))
  }
}

const short = (given: object) =>
  JSON.stringify(given, (_, value) => (typeof value === 'string' ? value.slice(0, 40) : value)).slice(0, 400)
