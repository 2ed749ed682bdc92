/*
 * Tests the chat service from the outside, with real servers and bare WebSocket clients. A test
 * starts a town, signs its people in for tokens, connects clients with them and then compares the
 * frames each client collected. Pushes arrive at no fixed moment, so a test waits for settled
 * before it looks at them, and polls for closed connections. Servers, sockets and folders register
 * how they are closed as they are made, and the hook after each test undoes them.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import WebSocket from 'ws'
import { vastPng } from '../../tests/support/vast_png'
import { Accounts } from '../accounts/accounts'
import { serve } from '../serve'
import { Blacklist } from './blacklist'
import { ImService } from './im_service'

type Frame = Record<string, unknown>
/**
 * Messages from a mailbox carry a number and the offline flag; chatroom events pass through no
 * mailbox and have neither.
 */
type Item = { seq?: number; offline?: boolean; message: Frame }

const closers: (() => void)[] = []
/**
 * Those that settled waits for, so a client has to be in here before its pushes can be relied on.
 */
const clients = new Set<Client>()
afterEach(() => {
  // The latest is closed first: sockets go before their server, and a server before the folder it
  // writes to. Taking everything out with splice leaves the next test an empty list.
  for (const close of closers.splice(0).reverse()) close()
  clients.clear()
})

/** A running back end with two people. */
async function town(folder?: string, now?: () => number) {
  const running = await serve({ app: () => {}, folder, now })
  closers.push(() => running.close())
  const { sandbox, port } = running
  const accounts = sandbox.service(Accounts)
  const person = (nickname: string) => {
    const account = accounts.create({ nickname })
    // Signing in again on the same device voids the former token, so a test that only wants to
    // reconnect keeps the token it has.
    return { userId: account.userId, signIn: (device = 'phone') => signIn(accounts, account.userId, device) }
  }
  return {
    sandbox,
    port,
    accounts,
    im: sandbox.service(ImService),
    ann: person('安'),
    bo: person('波'),
    running,
  }
}

function signIn(accounts: Accounts, userId: string, device: string): string {
  const account = accounts.find(userId)
  if (!account) throw new Error('no such account')
  const session = accounts.signIn(account, device)
  return (accounts.profile(userId, session) as { imToken: string }).imToken
}

/** A bare client: it sends frames and keeps what it is sent. */
class Client {
  readonly items: Item[] = []
  readonly frames: Frame[] = []
  closeCode: number | undefined
  readonly closed: Promise<void>
  #lastId = 0
  /**
   * Who waits for which answer, by the id of the request.
   */
  readonly #answers = new Map<number, (frame: Frame) => void>()

  private constructor(readonly socket: WebSocket) {
    socket.on('message', (data) => {
      const frame: Frame = JSON.parse(String(data))
      // A frame with a push field comes unasked. Messages are flattened into items, other pushes
      // are kept whole, and a frame without push is the answer to the request with its id.
      if (frame.push === 'messages') this.items.push(...(frame.items as Item[]))
      else if (frame.push) this.frames.push(frame)
      else this.#answers.get(frame.id as number)?.(frame)
    })
    // Resolves on any close and never rejects, so settled can race it against a ping that a dead
    // line would leave unanswered.
    this.closed = new Promise((done) => {
      socket.on('close', (code) => {
        this.closeCode = code
        done()
      })
    })
  }

  static async open(port: number): Promise<Client> {
    const socket = new WebSocket(`ws://localhost:${port}/im`)
    // Registered before the wait, so that a socket which never opens is ended as well.
    closers.push(() => socket.terminate())
    await new Promise((done) => socket.once('open', done))
    const client = new Client(socket)
    clients.add(client)
    return client
  }

  ask(op: string, fields: Frame = {}): Promise<Frame> {
    const id = ++this.#lastId
    this.socket.send(JSON.stringify({ id, op, ...fields }))
    // Registering after the send loses nothing: an answer can only be handled in a later turn of
    // the event loop.
    return new Promise((done) => this.#answers.set(id, done))
  }

  /**
   * The key defaults to the text, so the same text sent twice counts as one message sent again.
   * Pass a key to send it anew, or when the text is longer than a key may be.
   */
  text(targetId: string, text: string, key = text): Promise<Frame> {
    return this.ask('send', { targetId, key, message: { messageType: 'text', text } })
  }

  texts = () => this.items.map(({ message }) => message.text)
}

/**
 * Connects and then syncs, as an app does. A returning device passes the store it got earlier and
 * the last number it has stored; a new one passes nothing. The result is the same client object
 * with two more fields, so settled still covers it.
 */
async function connect(port: number, token: string, store?: { store: string; seq: number }) {
  const client = await Client.open(port)
  const { code } = await client.ask('connect', { token })
  expect(code).toBe(0)
  const synced = await client.ask('sync', store)
  return Object.assign(client, { store: synced.store as string, list: synced.conversations as Frame[] })
}

/** Everybody has what was sent to them: an answer comes after all that. */
const settled = () =>
  Promise.all([...clients].map((client) => Promise.race([client.ask('ping'), client.closed])))

test('a void token and a second connect are refused with their codes', async () => {
  const { port, ann, accounts } = await town()
  const old = ann.signIn()
  const token = ann.signIn()
  const client = await Client.open(port)
  // A refused token leaves the line open, which is why the same client can try again with the
  // valid one.
  expect(await client.ask('connect', { token: old })).toMatchObject({ code: 31004 })
  expect(await client.ask('connect', { token })).toMatchObject({ code: 0, userId: ann.userId })
  expect(await client.ask('connect', { token })).toMatchObject({ code: 34001 })
  expect(accounts.findByImToken(old)).toBeUndefined()
})

test('another device throws the first out; the same device replaces its own connection', async () => {
  const { port, ann } = await town()
  const first = await connect(port, ann.signIn('one'))
  const second = await connect(port, ann.signIn('two'))
  const again = await connect(port, ann.signIn('two'))
  // The device id decides the code: "two" after "one" is another device and closes the first with
  // 4001, while "two" after "two" replaces its own connection with 4002. The closing frames take
  // time to arrive, hence the poll.
  await expect
    .poll(() => [first.closeCode, second.closeCode, again.closeCode])
    .toEqual([4001, 4002, undefined])
})

test('a message reaches the other one stamped by the service, whatever the sender claims', async () => {
  const { port, ann, bo } = await town()
  const a = await connect(port, ann.signIn())
  const b = await connect(port, bo.signIn())
  // The last three fields are claims that the service has to replace with its own values.
  const message = {
    messageType: 'text',
    text: '你好',
    senderUserId: 'VT_SYS_001',
    sentTime: 1,
    messageUId: 'x',
  }
  const answer = await a.ask('send', { targetId: bo.userId, key: '1', message })
  await settled()
  expect(b.items).toHaveLength(1)
  // The target is always the other side as the reader sees it, so for bo it is ann, although ann
  // sent the message to bo.
  expect(b.items[0]).toMatchObject({
    offline: false,
    message: {
      text: '你好',
      senderUserId: ann.userId,
      targetId: ann.userId,
      direction: 'receive',
      sentTime: answer.sentTime,
      messageUId: answer.messageUId,
      userInfo: { name: '安' },
    },
  })
  // A client's own message comes back only as the answer to its request; sendFromClient delivers
  // to the receiver alone, unlike send.
  expect(a.items).toEqual([])
})

test('what is sent to someone away waits, in order, until the device has stored it', async () => {
  // The clock stands still until the test moves it. Messages still get distinct times, because
  // each is at least one above the last: T, T + 1, T + 2.
  let now = Date.now()
  const { port, ann, bo, im } = await town(undefined, () => now)
  const a = await connect(port, ann.signIn())
  const b = await connect(port, bo.signIn())
  b.socket.terminate()
  // The server learns of the broken line a little later. Sending before that would push to the old
  // connection.
  await expect.poll(() => im.isOnline(bo.userId)).toBe(false)
  for (const text of ['1', '2', '3']) await a.text(bo.userId, text)
  // The answer was lost, so the client sends again.
  await a.text(bo.userId, '3')
  const signal = { messageType: 'nativeCustom', messageIdentifier: 'VT:CallSignal', fields: {} }
  await a.ask('send', { targetId: bo.userId, key: 's', message: signal })

  const token = bo.signIn()
  const back = await connect(port, token, { store: b.store, seq: 0 })
  await settled()
  // Four items for five sends: the repeated "3" had the same key and was not delivered again, and
  // the call signal has no text.
  expect(back.texts()).toEqual(['1', '2', '3', undefined])
  expect(back.items.every((item) => item.offline)).toBe(true)

  // Two were stored before the connection broke again.
  const later = await connect(port, token, { store: b.store, seq: 2 })
  await settled()
  // Number 2 confirms the first two, so 3 and the signal, number 4, are left.
  expect(later.texts()).toEqual(['3', undefined])
  // The signal was delivered but is not part of the history, which keeps the three texts.
  expect((await later.ask('history', { targetId: ann.userId, count: 20 })).messages).toHaveLength(3)

  // By now nobody waits for the call to be answered.
  now += 61_000
  const last = await connect(port, token, { store: b.store, seq: 2 })
  await settled()
  // After 61 seconds the signal is dropped, though it was never confirmed, while the text goes on
  // waiting.
  expect(last.texts()).toEqual(['3'])
})

test('a device that is ahead of the service misses nothing', async () => {
  const { port, bo, im } = await town()
  const token = bo.signIn()
  const { store } = await connect(port, token)
  im.sendNotice(bo.userId, { content: '新消息' })
  const back = await connect(port, token, { store, seq: 9 })
  await settled()
  // The notice was never confirmed, so it comes again. The device claims to have stored up to 9,
  // so the notice is renumbered to 9 + 1 = 10; a lower number would look like one it already has.
  expect(back.items.map(({ seq }) => seq)).toEqual([10])
})

test('a phone that had later numbers than the service has still gets what waits, and what comes', async () => {
  const { port, ann, bo, im } = await town()
  const token = bo.signIn()
  const { store, socket } = await connect(port, token)
  socket.terminate()
  await expect.poll(() => im.isOnline(bo.userId)).toBe(false)
  // This one is sent while bo is away and the next one after the reconnect, so both the waiting
  // and the live message must be numbered on from 50.
  im.send(ann.userId, bo.userId, { messageType: 'text', text: '1' })
  const back = await connect(port, token, { store, seq: 50 })
  im.send(ann.userId, bo.userId, { messageType: 'text', text: '2' })
  await settled()
  expect(back.items.map(({ seq, message }) => [seq, message.text])).toEqual([
    [51, '1'],
    [52, '2'],
  ])
})

test('a new device gets the conversations with their marks, and what nobody received yet', async () => {
  const { port, ann, bo, im } = await town()
  const a = await connect(port, ann.signIn())
  const b = await connect(port, bo.signIn('old'))
  for (const text of ['1', '2', '3']) await a.text(bo.userId, text)
  await settled()
  const [first] = b.items
  await b.ask('mark', { targetId: ann.userId, marks: { readTime: first?.message.sentTime, top: true } })
  // An ack has no id and gets no answer. The ping in settled goes out after it on the same line
  // and shows that it was handled. It confirms "1" and "2"; "3" and the notice stay waiting.
  b.socket.send(JSON.stringify({ op: 'ack', seq: 2 }))
  im.sendNotice(bo.userId, { content: '欢迎' })
  await settled()
  b.socket.terminate()

  const fresh = await connect(port, bo.signIn('new'))
  await settled()
  // The list leaves out what is still to be delivered, so "2" is the last message and not "3".
  // Read up to the time of "1", only "2" is unread. Then "3" arrives as an item and is not counted
  // twice.
  expect(fresh.list).toMatchObject([
    { targetId: ann.userId, unreadCount: 1, top: true, lastMessage: { text: '2' } },
  ])
  expect(fresh.items.map(({ message }) => message.targetId)).toEqual([ann.userId, 'VT_SYS_001'])
})

test('what waits and what was written outlive a restart', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'im-'))
  // Registered before either server, so it runs last, when both have been closed.
  closers.push(() => rmSync(folder, { recursive: true }))
  const first = await town(folder)
  const token = first.bo.signIn()
  const { store } = await connect(first.port, token)
  first.im.send(first.ann.userId, first.bo.userId, { messageType: 'text', text: '晚安' })
  first.running.close()

  // Each town creates two new people, so the token and the ids used from here on are still those
  // of the first run.
  const second = await town(folder)
  const back = await connect(second.port, token, { store, seq: 0 })
  await settled()
  expect(back.texts()).toEqual(['晚安'])
  expect((await back.ask('history', { targetId: first.ann.userId, count: 1 })).messages).toHaveLength(1)
})

test('people send only what is theirs to send, and nothing when they are blocked or silenced', async () => {
  const { port, ann, bo, sandbox, accounts } = await town()
  const a = await connect(port, ann.signIn())
  const b = await connect(port, bo.signIn())
  // The type is part of the key, so an invite and a cancel count as two messages and not as one
  // sent twice.
  const custom = (messageIdentifier: string, fields: Frame = {}) =>
    a.ask('send', {
      targetId: bo.userId,
      key: `${messageIdentifier} ${fields.type}`,
      message: { messageType: 'nativeCustom', messageIdentifier, fields },
    })
  for (const name of ['KQ:Gift', 'KQ:LogUploadCommand', 'VT:LiveRoomEvent', 'KQ:SysNotify']) {
    expect(await custom(name)).toMatchObject({ code: 403 })
  }
  // The same key was refused a moment ago in the loop. A refusal does not use up a key, so this
  // one goes through.
  expect(await custom('KQ:SysNotify', { bizType: 'LIVE_ROOM_INVITE' })).toMatchObject({ code: 0 })
  // Length is counted in characters as people see them: each family is one, though it consists of
  // 11 code points, so 500 pass and 501 commas do not. Both have short keys, as the text itself
  // would exceed the 500 units allowed for a key and be refused for that.
  expect(await a.text(bo.userId, '👨🏻‍👩🏻‍👧🏻‍👦🏻'.repeat(500), 'families')).toMatchObject({ code: 0 })
  expect(await a.text(bo.userId, '，'.repeat(501), 'commas')).toMatchObject({ code: 403 })
  for (const name of ['KQ:CallSummary', 'VT:CallSignal'])
    expect(await custom(name, { type: '长'.repeat(10_000) })).toMatchObject({ code: 403 })
  // Only bo blocks, but the two are parted in both directions, so bo cannot write to ann either.
  sandbox.service(Blacklist).set(bo.userId, ann.userId, true)
  expect(await a.text(bo.userId, '在吗')).toMatchObject({ code: 405 })
  expect(await b.text(ann.userId, '走开')).toMatchObject({ code: 405 })
  // It had arrived before, and only the answer was lost.
  expect(await a.text(bo.userId, '👨🏻‍👩🏻‍👧🏻‍👦🏻'.repeat(500), 'families')).toMatchObject({ code: 0 })
  expect(await custom('VT:CallSignal', { type: 'invite' })).toMatchObject({ code: 405 })
  // Otherwise the phone of who was blocked while it rang would never stop.
  expect(await custom('VT:CallSignal', { type: 'cancel' })).toMatchObject({ code: 0 })
  // With the block lifted, the ban is the only reason left for a refusal.
  sandbox.service(Blacklist).set(bo.userId, ann.userId, false)
  const banInfo = { banLogin: false, banRecharge: false, banOrder: false, banSendMsg: true }
  accounts.update(ann.userId, { banInfo })
  expect(await a.text(bo.userId, '在吗')).toMatchObject({ code: 403 })
  accounts.close(ann.userId)
  // Whether the receiver's account is open is checked first, before bans and blocks.
  expect(await b.text(ann.userId, '还在吗')).toMatchObject({ code: 404 })
  await settled()
  // The room invitation, the families once despite the repeat, and the cancel signal. Nothing that
  // was refused got through.
  expect(b.items).toHaveLength(3)
})

test('the back end speaks as the system, a giver, a command and a room', async () => {
  const { port, ann, bo, im } = await town()
  const a = await connect(port, ann.signIn())
  const b = await connect(port, bo.signIn())
  im.sendGift(ann.userId, bo.userId, { giftName: '玫瑰' })
  im.sendLogUploadCommand(bo.userId, 't1')
  im.sendSystemText(bo.userId, '对方已申请退款', { bizType: 'ORDER_STATUS' })
  im.rooms.open('r1')
  expect(await a.ask('join', { roomId: 'none' })).toMatchObject({ code: 404 })
  // The room exists, but its entries can be read only after joining.
  expect(await a.ask('entries', { roomId: 'r1' })).toMatchObject({ code: 403 })
  await a.ask('join', { roomId: 'r1' })
  im.writeRoomEntries('r1', { 'vt-room': '{}', 'vt-seats': '[]' })
  // All changes here are removals, so no update frame goes out, just the one remove frame.
  im.writeRoomEntries('r1', { 'vt-seats': null })
  im.sendRoomEvent('r1', { type: 'ENTER_ROOM' })
  await settled()
  // The giver's own device gets the gift too, as a sent message. A room event has no direction,
  // since it is not shown from one person's side.
  expect(a.items.map(({ message }) => [message.conversationType, message.direction])).toEqual([
    ['private', 'send'],
    ['chatroom', undefined],
  ])
  // A system text has no identifier, so its extra stands for it here. Bo never joined the room and
  // sees nothing of its event.
  expect(b.items.map(({ message }) => message.messageIdentifier ?? message.extra)).toEqual([
    'KQ:Gift',
    'KQ:LogUploadCommand',
    '{"bizType":"ORDER_STATUS"}',
  ])
  // Removed entries are named with an empty string in place of a value.
  expect(a.frames).toEqual([
    { push: 'entries', operation: 'update', roomId: 'r1', entries: { 'vt-room': '{}', 'vt-seats': '[]' } },
    { push: 'entries', operation: 'remove', roomId: 'r1', entries: { 'vt-seats': '' } },
  ])
  expect(await a.ask('entries', { roomId: 'r1' })).toMatchObject({ entries: { 'vt-room': '{}' } })
})

test('a picture is fetched from the address of whoever looks at it, and a page is no picture', async () => {
  const { port, ann, bo } = await town()
  const token = ann.signIn()
  const a = await connect(port, token)
  const b = await connect(port, bo.signIn())
  // The body is the same for each type, so the declared content type alone makes the difference.
  const upload = (type: string) =>
    fetch(`http://localhost:${port}/media/im`, {
      method: 'POST',
      headers: { 'Content-Type': type, 'X-Im-Token': token },
      body: 'bytes',
    }).then((reply) => reply.json() as Promise<{ code: number; data: { path: string } }>)
  expect(await upload('image/svg+xml')).toMatchObject({ code: 415 })
  const remote = (await upload('image/png')).data.path
  await a.ask('send', { targetId: bo.userId, key: '1', message: { messageType: 'image', remote } })
  await settled()
  // The sender passed on just the path from the upload; the receiver gets a full address that can
  // be fetched as it is.
  const address = String(b.items[0]?.message.remote)
  expect(address.startsWith(`http://localhost:${port}/media/im/`)).toBe(true)
  expect(await (await fetch(address)).text()).toBe('bytes')
  // The small copy that comes with it may be one that no phone can draw.
  const thumbnail = vastPng(7200, 9600).toString('base64')
  // The picture itself was accepted in the message before, so a refusal can only be due to the
  // thumbnail.
  const vast = { messageType: 'image', remote, thumbnailBase64: `data:image/png;base64,${thumbnail}` }
  expect((await a.ask('send', { targetId: bo.userId, key: '2', message: vast })).code).not.toBe(0)
})

test('a message on which the service fails is answered with that, and the line stays', async () => {
  const { port, ann, bo, im } = await town()
  const a = await connect(port, ann.signIn())
  // Fails once and then calls the real method again. The failure comes before the key is recorded,
  // so the second send, with the same key, is treated as new and goes through on the same
  // connection.
  vi.spyOn(im, 'sendFromClient').mockImplementationOnce(() => {
    throw new Error('disk full')
  })
  expect(await a.text(bo.userId, '在吗')).toMatchObject({ code: 500 })
  expect(await a.text(bo.userId, '在吗')).toMatchObject({ code: 0 })
})
