import type { Page } from 'playwright-core'
import { build, type Rolldown } from 'vite'
import { beforeAll, describe, expect, test } from 'vitest'
import { type Account, Accounts } from '../sandbox/accounts/accounts'
import { Blacklist } from '../sandbox/im/blacklist'
import { ImService } from '../sandbox/im/im_service'
import { Mailboxes } from '../sandbox/im/mailboxes'
import { systemClock } from '../src/platform/clock/clock'
import type { ImMessage } from '../src/platform/im/im_message'
import type { ImPhone, ImWay } from './support/im_phone'
import { useLines } from './support/line'
import { RongcloudService } from './support/rongcloud/rongcloud_service'
import { secondWindow } from './support/second_window'
import { useTown } from './support/town'

declare const im: ImPhone

const town = useTown()
const newLine = useLines(town)
let script: string
let way: ImWay = 'sandbox'

beforeAll(async () => {
  new RongcloudService(town.sandbox, systemClock)
  const output = (await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      lib: { entry: 'tests/support/im_phone.ts', formats: ['iife'], name: 'phone' },
    },
  })) as Rolldown.RolldownOutput[]
  script = output[0]?.output[0].code ?? ''
})

interface Person {
  readonly account: Account
  readonly userId: string
  readonly token: string
  readonly page: Page
}

const person = (name: string) => {
  const accounts = town.sandbox.service(Accounts)
  return signIn(accounts.create({ nickname: name }), name)
}

/** Signs in on a phone of this name. */
async function signIn(account: Account, name: string): Promise<Person> {
  const accounts = town.sandbox.service(Accounts)
  const session = accounts.signIn(account, `device-${name}`)
  const { imToken } = accounts.profile(account.userId, session) as { imToken: string }
  const page = await town.phone(name)
  await start(page)
  return { account, userId: account.userId, token: imToken, page }
}

const start = (page: Page) => page.addScriptTag({ content: `const way = '${way}';${script}` })

async function goOnline({ page, token }: Person, naviServer?: string): Promise<void> {
  const result = await page.evaluate(
    async ([token, naviServer]) => {
      await im.gateway.create('test', naviServer ? { naviServer } : undefined)
      return im.gateway.connect(token ?? '')
    },
    [token, naviServer],
  )
  expect(result.code).toBe(0)
}

const sendText = ({ page }: Person, targetId: string, text: string) =>
  page.evaluate(
    async ([targetId = '', text = '']) => {
      const message = await im.gateway.createTextMessage({ conversationType: 'private', targetId }, text)
      return im.send(message && { ...message, localExtra: `key ${text}` })
    },
    [targetId, text],
  )

const textsOf = ({ page }: Person) =>
  page.evaluate(() => im.received.map(({ message }) => (message.messageType === 'text' ? message.text : '')))

/** What the phone has of a chat, the oldest first. */
const historyOf = ({ page }: Person, targetId: string) =>
  page.evaluate(async (targetId) => {
    const messages = await im.gateway.getMessages({ conversationType: 'private', targetId }, 'local', 0)
    return messages.map((message) => (message.messageType === 'text' ? message.text : '')).reverse()
  }, targetId)

const ways: readonly (readonly [name: string, way: ImWay])[] = [
  ['the sandbox’s service', 'sandbox'],
  ['the official kit, played by a fake', 'rongcloud'],
]
describe.each(ways)('over %s', (_, chosen) => {
  beforeAll(() => {
    way = chosen
  })

  test('two people exchange text and a picture', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    await goOnline(bo)
    expect((await sendText(ann, bo.userId, '你好')).code).toBe(0)
    const sent = await ann.page.evaluate(async (targetId) => {
      const canvas = new OffscreenCanvas(600, 300)
      canvas.getContext('2d')?.fillRect(0, 0, 600, 300)
      await im.fileStore.write('/photos/a.png', await canvas.convertToBlob())
      const message = await im.gateway.createImageMessage(
        { conversationType: 'private', targetId },
        '/photos/a.png',
      )
      // The app deletes picked photos after a day.
      await im.fileStore.delete('/photos/a.png')
      return im.send(message)
    }, bo.userId)
    expect(sent).toMatchObject({
      code: 0,
      message: { thumbnailWidth: 240, thumbnailHeight: 120, sentStatus: 'sent' },
    })

    await expect.poll(() => bo.page.evaluate(() => im.received.length)).toBe(2)
    const picture = await bo.page.evaluate(async () => {
      const message = im.received[1]?.message
      if (message?.messageType !== 'image') return undefined
      const downloaded = await im.gateway.downloadMediaMessage(message)
      return (await im.fileStore.read(downloaded?.local ?? '/none'))?.type
    })
    expect(picture).toBe('image/png')
    expect(await bo.page.evaluate(() => im.gateway.getTotalUnreadCount())).toBe(2)
  })

  test('what a message of each kind carries arrives as it was', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    await goOnline(bo)
    const codes = await ann.page.evaluate(async (targetId) => {
      const { gateway, fileStore } = im
      const chat = { conversationType: 'private', targetId } as const
      const gif = await fetch(
        'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7',
      )
      await fileStore.write('/a.gif', await gif.blob())
      await fileStore.write('/a.m4a', new Blob(['sound'], { type: 'audio/mp4' }))
      const text = await gateway.createTextMessage(chat, '你好')
      const messages = [
        text && { ...text, extra: '{"from":"ann"}' },
        await gateway.createVoiceMessage(chat, 3, '/a.m4a'),
        await gateway.createGifMessage(chat, '/a.gif'),
        await gateway.createNativeCustomMessage(chat, { callId: '7', extra: { a: 1 } }, 'KQ:CallSummary'),
      ]
      const codes = []
      for (const message of messages) codes.push((await im.send(message)).code)
      return codes
    }, bo.userId)
    expect(codes).toEqual([0, 0, 0, 0])
    await expect.poll(() => bo.page.evaluate(() => im.received.length)).toBe(4)
    const remote = expect.stringMatching(/^http.*\/media\/im\//)
    const around = { conversationType: 'private', targetId: ann.userId, direction: 'receive' }
    expect(await bo.page.evaluate(() => im.received.map(({ message }) => message))).toMatchObject([
      { ...around, messageType: 'text', text: '你好', extra: '{"from":"ann"}' },
      { ...around, messageType: 'voice', duration: 3, remote },
      { ...around, messageType: 'gif', width: 1, height: 1, remote },
      {
        ...around,
        messageType: 'nativeCustom',
        messageIdentifier: 'KQ:CallSummary',
        fields: { callId: '7', extra: { a: 1 } },
      },
    ])
  })

  test('the network goes off in the middle of a send, and everything arrives once and in order', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    const service = town.sandbox.service(ImService)
    const line = await newLine()
    town.expectErrors(/^a: WebSocket connection to .* failed/)
    await goOnline(ann, `http://localhost:${line.port}`)
    await goOnline(bo)
    const roomId = `room of ${ann.userId}`
    service.rooms.open(roomId)
    await ann.page.evaluate((roomId) => im.gateway.joinChatRoom(roomId), roomId)
    service.writeRoomEntries(roomId, { 'vt-seats': '[]' })
    await expect.poll(() => ann.page.evaluate(() => im.entries.length)).toBe(1)

    line.set('deaf')
    const sends = [sendText(ann, bo.userId, '1')]
    await expect.poll(() => textsOf(bo)).toEqual(['1'])
    line.set('cut')
    sends.push(sendText(ann, bo.userId, '2'), sendText(ann, bo.userId, '3'))
    for (const text of ['甲', '乙']) expect((await sendText(bo, ann.userId, text)).code).toBe(0)
    service.writeRoomEntries(roomId, { 'vt-room': '{}', 'vt-seats': null })
    await expect.poll(() => ann.page.evaluate(() => im.gateway.getConnectionStatus())).toBe('suspend')

    line.set('open')
    expect((await Promise.all(sends)).map(({ code }) => code)).toEqual([0, 0, 0])
    await expect.poll(() => textsOf(ann)).toEqual(['甲', '乙'])
    await expect.poll(() => textsOf(bo)).toEqual(['1', '2', '3'])
    await expect
      .poll(() => ann.page.evaluate(() => im.entries))
      .toEqual([
        ['update', roomId, { 'vt-seats': '[]' }],
        ['remove', roomId, { 'vt-seats': '' }],
        ['update', roomId, { 'vt-room': '{}' }],
      ])
    expect(await ann.page.evaluate(() => im.statuses)).toEqual([
      'connecting',
      'connected',
      'suspend',
      'connected',
    ])
    expect(await historyOf(ann, bo.userId)).toEqual(['1', '甲', '乙', '2', '3'])
  })

  test('who leaves a chatroom while still entering it is out', async () => {
    const ann = await person('a')
    const { rooms } = town.sandbox.service(ImService)
    const roomId = `room of ${ann.userId}`
    rooms.open(roomId)
    await goOnline(ann)
    await ann.page.evaluate(async (roomId) => {
      const joining = im.gateway.joinChatRoom(roomId)
      await im.gateway.leaveChatRoom(roomId)
      await joining
    }, roomId)
    expect(rooms.members(roomId).size).toBe(0)
  })

  test('a chat ends with what was sent last, also when the other one wrote in the middle of a send', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    const service = town.sandbox.service(ImService)
    await goOnline(ann)
    const sendFromClient = service.sendFromClient.bind(service)
    service.sendFromClient = (...words) => {
      service.sendFromClient = sendFromClient
      service.send(bo.userId, ann.userId, { messageType: 'text', text: '先到' })
      return sendFromClient(...words)
    }
    await sendText(ann, bo.userId, '后到')
    const last = await ann.page.evaluate(async () => {
      const [chat] = await im.gateway.getConversations(0)
      return chat?.lastMessage
    })
    expect([await historyOf(ann, bo.userId), last]).toMatchObject([['先到', '后到'], { text: '后到' }])
  })

  test('a draft and an unsent message survive a reload, and sending again delivers once', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    const line = await newLine()
    await goOnline(ann, `http://localhost:${line.port}`)
    await goOnline(bo)
    await ann.page.evaluate(
      (targetId) => im.gateway.saveDraftMessage({ conversationType: 'private', targetId }, '写到一半'),
      bo.userId,
    )
    line.set('deaf')
    void sendText(ann, bo.userId, '在吗').catch(() => {})
    await expect.poll(() => textsOf(bo)).toEqual(['在吗'])
    await ann.page.reload()
    await start(ann.page)

    // Nobody is connected yet: this is the device's own memory.
    const [draft, message] = await ann.page.evaluate(
      async ([userId, targetId = '']) => {
        await im.gateway.create('test', { userId })
        const chat = { conversationType: 'private', targetId } as const
        return [
          await im.gateway.getDraftMessage(chat),
          (await im.gateway.getMessages(chat, 'local', 0))[0],
        ] as const
      },
      [ann.userId, bo.userId],
    )
    expect(draft).toBe('写到一半')
    expect(message).toMatchObject({ text: '在吗', sentStatus: 'failed' })
    await goOnline(ann)
    const again = message && { ...message, messageId: undefined }
    expect((await ann.page.evaluate((again) => im.send(again), again)).code).toBe(0)
    await sendText(ann, bo.userId, '？')
    await expect.poll(() => textsOf(bo)).toEqual(['在吗', '？'])
    expect(await historyOf(ann, bo.userId)).toEqual(['在吗', '？'])
  })

  test.each<[string, { isNewStore?: true; behindMs?: number }]>([
    ['the chat is read again', {}],
    ['the phone begins its history anew', { isNewStore: true }],
    ['the clock of the phone was behind', { behindMs: 60_000 }],
  ])(
    'a message whose answer was lost turns out to be sent when %s',
    async (_, { isNewStore, behindMs = 0 }) => {
      const [ann, bo] = [await person('a'), await person('b')]
      const line = await newLine()
      const read = () =>
        ann.page.evaluate(async (targetId) => {
          const chat = { conversationType: 'private', targetId } as const
          return [
            await im.gateway.getMessages(chat, 'localThenRemote', 0),
            await im.gateway.getConversations(0),
          ] as const
        }, bo.userId)
      await goOnline(ann, `http://localhost:${line.port}`)
      await goOnline(bo)
      await sendText(ann, bo.userId, '你好')
      // From now on the phone knows that it has all of the chat.
      await read()
      await ann.page.evaluate((behindMs) => {
        const { now } = Date
        Date.now = () => now() - behindMs
      }, behindMs)
      line.set('deaf')
      void sendText(ann, bo.userId, '在吗').catch(() => {})
      await expect.poll(() => textsOf(bo)).toEqual(['你好', '在吗'])
      await ann.page.reload()
      await start(ann.page)
      // As if the account had been on another phone meanwhile.
      if (isNewStore) town.sandbox.service(Mailboxes).beginStore(ann.userId)
      await goOnline(ann)
      const [messages, conversations] = await read()
      const sent = { text: '在吗', sentStatus: 'sent', localExtra: 'key 在吗' }
      expect(messages).toMatchObject([sent, { text: '你好' }])
      expect(conversations).toMatchObject([{ lastMessage: sent }])
    },
  )

  test('on a phone without any room left people write, hear and read all the same', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    await goOnline(bo)
    town.expectErrors(/IM 消息存储失败/)
    await ann.page.evaluate(() => {
      IDBObjectStore.prototype.put = () => {
        throw new DOMException('full', 'QuotaExceededError')
      }
    })
    expect((await sendText(ann, bo.userId, '在吗')).code).toBe(0)
    expect((await sendText(ann, bo.userId, '？')).code).toBe(0)
    await sendText(bo, ann.userId, '在')
    await expect.poll(() => textsOf(ann)).toEqual(['在'])
    expect(await textsOf(bo)).toEqual(['在吗', '？'])
    const read = await ann.page.evaluate(async (targetId) => {
      const chat = { conversationType: 'private', targetId } as const
      const messages = await im.gateway.getMessages(chat, 'localThenRemote', 0)
      return messages.map((message) => (message.messageType === 'text' ? message.text : '')).reverse()
    }, bo.userId)
    expect(read).toEqual(['在吗', '？', '在'])
  })

  test('what one does with chats on a phone without any room holds', async () => {
    const [ann, bo, cy] = [await person('a'), await person('b'), await person('c')]
    for (const each of [ann, bo, cy]) await goOnline(each)
    town.expectErrors(/QuotaExceededError/)
    await sendText(bo, ann.userId, '在吗')
    await sendText(cy, ann.userId, '在吗')
    await expect.poll(() => textsOf(ann)).toEqual(['在吗', '在吗'])
    await ann.page.evaluate(
      async ([bo = '', cy = '']) => {
        const { put, add } = IDBObjectStore.prototype
        IDBObjectStore.prototype.put = IDBObjectStore.prototype.add = () => {
          throw new DOMException('full', 'QuotaExceededError')
        }
        const chatWith = (targetId: string) => ({ conversationType: 'private', targetId }) as const
        await im.gateway.changeConversationTopStatus(chatWith(bo), true)
        await im.gateway.syncConversationReadStatus(chatWith(bo), Date.now())
        await im.gateway.removeConversation(chatWith(cy))
        Object.assign(IDBObjectStore.prototype, { put, add })
      },
      [bo.userId, cy.userId],
    )
    const chats = () => ann.page.evaluate(() => im.gateway.getConversations(0))
    const left = [{ targetId: bo.userId, top: true, unreadCount: 0 }]
    expect(await chats()).toMatchObject(left)
    // The sandbox's service tells a phone that lacks something all of it; the official one only what has changed.
    if (way !== 'sandbox') return
    await ann.page.reload()
    await start(ann.page)
    await goOnline(ann)
    expect(await chats()).toMatchObject(left)
  })

  test('a second window that closes gives messaging back to the first', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    await goOnline(bo)
    const second = { ...ann, page: await secondWindow(ann.page) }
    await start(second.page)
    await goOnline(second)
    await sendText(bo, ann.userId, '1')
    await expect.poll(() => textsOf(second)).toEqual(['1'])
    await second.page.close()
    await expect
      .poll(() => ann.page.evaluate(() => im.statuses.slice(2)))
      .toEqual(['unconnected', 'connected'])
    await sendText(bo, ann.userId, '2')
    await expect.poll(() => textsOf(ann)).toEqual(['2'])
  })

  test('a new phone throws the old one out, finds its chats and reads them back page by page', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    const service = town.sandbox.service(ImService)
    await goOnline(ann)
    for (let at = 0; at < 45; at++) {
      service.send(bo.userId, ann.userId, { messageType: 'text', text: String(at) })
    }
    service.sendNotice(ann.userId, { content: '欢迎' })
    await expect.poll(() => ann.page.evaluate(() => im.received.length)).toBe(46)
    const chat = { conversationType: 'private', targetId: bo.userId } as const
    await ann.page.evaluate(async (chat) => {
      await im.gateway.changeConversationTopStatus(chat, true)
      await im.gateway.syncConversationReadStatus(chat, im.received[42]?.message.sentTime ?? 0)
    }, chat)
    const listed = () => service.conversations.list(ann.userId, new Set())[0]
    await expect.poll(listed).toMatchObject({ top: true, unreadCount: 2 })

    const later = await signIn(ann.account, 'c')
    await expect.poll(() => ann.page.evaluate(() => im.statuses.at(-1))).toBe('kickedOfflineByOtherClient')
    await goOnline(later)
    // The official kit counts on each phone for itself.
    const [ofChat, ofSystem] = way === 'sandbox' ? [2, 1] : [0, 0]
    expect(await later.page.evaluate(() => im.gateway.getConversations(0))).toMatchObject([
      { ...chat, top: true, unreadCount: ofChat, lastMessage: { text: '44' } },
      { conversationType: 'system', targetId: 'VT_SYS_001', unreadCount: ofSystem },
    ])
    const pages = await later.page.evaluate(async (chat) => {
      const pages: string[][] = []
      for (let before = 0; pages.length < 3; ) {
        const page = await im.gateway.getMessages(chat, 'localThenRemote', before)
        pages.push(page.map((message) => (message.messageType === 'text' ? message.text : '')))
        before = page.at(-1)?.sentTime ?? 0
      }
      return pages
    }, chat)
    expect(pages.map((page) => page.length)).toEqual([20, 20, 5])
    expect(pages.flat()).toEqual(Array.from({ length: 45 }, (_, at) => String(44 - at)))
    expect((await historyOf(later, bo.userId)).length).toBe(20)
  })

  test('what was said on another phone meanwhile is there, too, once the first one is back', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    await goOnline(bo)
    const read = () =>
      ann.page.evaluate(async (targetId) => {
        const chat = { conversationType: 'private', targetId } as const
        const [listed] = await im.gateway.getConversations(0)
        const messages = await im.gateway.getMessages(chat, 'localThenRemote', 0)
        const textOf = (message?: ImMessage) => (message?.messageType === 'text' ? message.text : '')
        const { draft, unreadCount, lastMessage } = listed ?? {}
        return { texts: messages.map(textOf).reverse(), draft, unreadCount, last: textOf(lastMessage) }
      }, bo.userId)
    await sendText(bo, ann.userId, '早')
    await expect.poll(() => textsOf(ann)).toEqual(['早'])
    const { message } = await sendText(ann, bo.userId, '甲')
    await ann.page.evaluate(
      (targetId) => im.gateway.saveDraftMessage({ conversationType: 'private', targetId }, '写到一半'),
      bo.userId,
    )
    expect(await read()).toEqual({ texts: ['早', '甲'], draft: '写到一半', unreadCount: 1, last: '甲' })

    const other = await signIn(ann.account, 'c')
    await expect.poll(() => ann.page.evaluate(() => im.statuses.at(-1))).toBe('kickedOfflineByOtherClient')
    await goOnline(other)
    await other.page.evaluate((targetId) => {
      const chat = { conversationType: 'private', targetId } as const
      return im.gateway.syncConversationReadStatus(chat, Date.now())
    }, bo.userId)
    await sendText(other, bo.userId, '乙')
    for (const text of ['丙', '丁']) await sendText(bo, ann.userId, text)
    await expect.poll(() => textsOf(other)).toEqual(['丙', '丁'])

    const accounts = town.sandbox.service(Accounts)
    const { imToken } = accounts.profile(ann.userId, accounts.signIn(ann.account, 'device-a'))
    await goOnline({ ...ann, token: String(imToken) })
    // Who was reading further up goes on there first.
    await ann.page.evaluate(
      ([targetId = '', before]) => {
        const chat = { conversationType: 'private', targetId: String(targetId) } as const
        return im.gateway.getMessages(chat, 'localThenRemote', Number(before))
      },
      [bo.userId, message?.sentTime],
    )
    const texts = ['早', '甲', '乙', '丙', '丁']
    // The official kit counts on each phone for itself: here that is the first one alone.
    const unreadCount = way === 'sandbox' ? 2 : 1
    expect(await read()).toEqual({ texts, draft: '写到一半', unreadCount, last: '丁' })
  })

  test('a refused message stays with its sender; a void token is refused', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    town.sandbox.service(Blacklist).set(bo.userId, ann.userId, true)
    expect(await sendText(ann, bo.userId, '在吗')).toMatchObject({
      code: 405,
      message: { sentStatus: 'failed' },
    })
    expect(await historyOf(ann, bo.userId)).toEqual(['在吗'])

    const again = await ann.page.evaluate(async () => {
      await im.gateway.disconnect()
      await im.gateway.create('test')
      return im.gateway.connect('void')
    })
    expect(again.code).toBe(31004)
    expect(await ann.page.evaluate(() => im.gateway.getConnectionStatus())).toBe('tokenIncorrect')
  })

  test('a chat that is deleted comes back with the next message, still muted', async () => {
    const [ann, bo] = [await person('a'), await person('b')]
    await goOnline(ann)
    await goOnline(bo)
    await sendText(ann, bo.userId, '在吗')
    await expect.poll(() => textsOf(bo)).toEqual(['在吗'])
    const left = await bo.page.evaluate(async (targetId) => {
      const chat = { conversationType: 'private', targetId } as const
      await im.gateway.changeConversationNotificationLevel(chat, true)
      await im.gateway.removeConversation(chat)
      return im.gateway.getConversations(0)
    }, ann.userId)
    expect(left).toEqual([])
    await sendText(ann, bo.userId, '？')
    await expect.poll(() => textsOf(bo)).toEqual(['在吗', '？'])
    expect(await bo.page.evaluate(() => im.gateway.getConversations(0))).toMatchObject([
      { targetId: ann.userId, notificationLevel: 'blocked', unreadCount: 1 },
    ])
  })
})

test('a burst leaves the page free, and a long chat opens by reading one page', async () => {
  const [ann, bo] = [await person('a'), await person('b')]
  await goOnline(ann)
  const service = town.sandbox.service(ImService)
  const receive = async (from: number, to: number) => {
    for (let at = from; at < to; at++) {
      service.send(bo.userId, ann.userId, { messageType: 'text', text: String(at) })
    }
    await expect.poll(() => ann.page.evaluate(() => im.received.length)).toBe(to)
  }
  await ann.page.evaluate(() => {
    im.work.ms = 1
  })
  await receive(0, 1000)
  // At a millisecond each, this many keep the page busy for well under 50.
  expect(await ann.page.evaluate(() => im.work.most)).toBeLessThan(20)

  await ann.page.evaluate(() => {
    im.work.ms = 0
  })
  for (let at = 1000; at < 10_000; at += 1000) await receive(at, at + 1000)
  const texts = await textsOf(ann)
  expect(texts).toEqual(texts.map((_, at) => String(at)))

  const reads = await ann.page.evaluate(async (targetId) => {
    let rows = 0
    const { continue: next } = IDBCursor.prototype
    IDBCursor.prototype.continue = function (...key) {
      rows++
      return next.apply(this, key)
    }
    for (const source of [IDBIndex.prototype, IDBObjectStore.prototype]) {
      source.getAll = () => {
        throw new Error('all was read')
      }
    }
    const page = await im.gateway.getMessages({ conversationType: 'private', targetId }, 'localThenRemote', 0)
    return { rows, count: page.length }
  }, bo.userId)
  expect(reads).toEqual({ rows: 19, count: 20 })
})

test('a long list of chats is read once, however many pages it has', async () => {
  const ann = await person('a')
  const service = town.sandbox.service(ImService)
  for (let at = 0; at < 120; at++) {
    const { userId } = town.sandbox.service(Accounts).create({ nickname: String(at) })
    service.send(userId, ann.userId, { messageType: 'text', text: '你好' })
  }
  await goOnline(ann)
  await expect.poll(() => ann.page.evaluate(() => im.received.length)).toBe(120)
  const read = await ann.page.evaluate(async () => {
    let reads = 0
    const { getAll } = IDBObjectStore.prototype
    IDBObjectStore.prototype.getAll = function (...range) {
      reads++
      return getAll.apply(this, range)
    }
    const pages: number[] = []
    for (let before = 0; pages.length < 3; ) {
      const page = await im.gateway.getConversations(before)
      pages.push(page.length)
      before = page.at(-1)?.operationTime ?? 0
    }
    return { pages, reads }
  })
  expect(read).toEqual({ pages: [50, 50, 20], reads: 1 })
})
