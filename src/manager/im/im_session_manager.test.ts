import { beforeEach, describe, expect, test, vi } from 'vitest'
import { AppPublicConfig } from '../../config/app_public_config'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserResp } from '../../model/user/user_resp'
import { FakeImSdk } from '../../platform/im/fake_im_sdk'
import type { ImConversation } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import type { ImEngineOptions } from '../../platform/im/im_sdk'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { RongcloudImSdkGateway } from '../../service/im/im_sdk_gateway'
import { UserManager } from '../user/user_manager'
import { UserStore } from '../user/user_store'
import { ImSessionManager } from './im_session_manager'

const anna = UserResp.fromJson({ userId: 'anna', token: 't', imToken: 'im-a', nickname: ' ', mobile: '138' })
const ben = UserResp.fromJson({ userId: 'ben', token: 'u', imToken: 'im-b' })
const chat = (targetId: string, fields: Partial<ImConversation> = {}): ImConversation => ({
  conversationType: 'private',
  targetId,
  ...fields,
})
const text = (fields: object = {}): ImMessage =>
  ({ ...chat('x'), messageType: 'text', text: 'hi', direction: 'receive', ...fields }) as ImMessage

let clock: FakeClock
let http: FakeHttp
let users: UserManager
let session: ImSessionManager
let config: AppPublicConfig | undefined
/** Every engine that was made, the newest last. */
let engines: FakeImSdk[]
let options: (ImEngineOptions | undefined)[]
/** How the next engines behave. */
let prepare: (engine: FakeImSdk) => void
let isOnline: boolean
/** The user returns to the app, or the network changes. */
let comeBack: () => void
const onKickedOffline = vi.fn()
const engine = () => engines.at(-1) ?? new FakeImSdk()

beforeEach(async () => {
  clock = new FakeClock()
  http = new FakeHttp()
  config = AppPublicConfig.fromJson({ rongCloudAppKey: ' key ', rongCloudNaviServer: 'navi' })
  engines = []
  options = []
  prepare = () => {}
  onKickedOffline.mockClear()
  const store = new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() })
  users = new UserManager({ store, api: new ApiClient(http), clock })
  const gateway = new RongcloudImSdkGateway({
    clock,
    async createSdk(_, given) {
      const made = new FakeImSdk(given?.userId)
      prepare(made)
      engines.push(made)
      options.push(given)
      return made
    },
  })
  isOnline = true
  const network = {
    get isOnline() {
      return isOnline
    },
    onChange(listener: () => void) {
      comeBack = listener
      return () => {}
    },
  }
  session = new ImSessionManager({ users, config: () => config, gateway, network, clock, onKickedOffline })
  session.open()
})

const connects = () => engines.map((each) => each.countOf('connect'))

describe('the connection', () => {
  test('a sign-in connects once, however many ask; a logout leaves nothing', async () => {
    await users.saveUser(anna)
    await Promise.all([session.ensureConnected(), session.ensureConnected({ forceReconnect: true })])
    expect([session.phase, session.statusText, connects()]).toEqual(['connected', '', [1]])
    expect(options).toEqual([{ userId: 'anna', naviServer: 'navi', fileServer: undefined }])

    engine().conversations = [
      chat('x', { unreadCount: 3 }),
      { ...chat('r', { unreadCount: 9 }), conversationType: 'group' },
    ]
    await session.ensureConnected()
    expect([session.totalUnreadCount, session.chatUnreadCount, connects()]).toEqual([12, 3, [1]])
    await users.clearLogin()
    expect([session.phase, session.totalUnreadCount, session.chatUnreadCount]).toEqual(['disconnected', 0, 0])
    expect(engine().calls.at(-1)).toEqual({ name: 'disconnect', args: [false] })
    await expect(session.fetchMessages(chat('x'), 0)).rejects.toThrow('融云 IM 尚未初始化')
  })

  test('this device’s history can be read although the connection has only just been begun', async () => {
    await users.saveUser(anna)
    const connecting = session.ensureConnected()
    await session.prepareLocalCache()
    await session.fetchMessages(chat('x'), 0)
    await connecting
    expect([engines.length, session.phase]).toEqual([1, 'connected'])
  })

  test('without a key or a token it says so', async () => {
    config = undefined
    await users.saveUser(anna.copyWith({ imToken: ' ' }))
    await session.ensureConnected()
    expect([session.phase, session.statusText]).toEqual(['failed', '融云配置缺失，请稍后重试'])
    expect(engines).toHaveLength(0)
    config = AppPublicConfig.fromJson({ rongCloudAppKey: 'key' })
    http.on('GET /api/v1/users/get-info', () => anna.copyWith({ imToken: '' }).toJson())
    await session.ensureConnected()
    expect([session.phase, session.statusText]).toEqual(['failed', '聊天服务凭证缺失，请重新登录'])
    expect([connects(), http.requests.length]).toEqual([[0], 1])
  })

  test('a refused token is renewed once; the engine’s own report of it starts nothing more', async () => {
    prepare = (made) => Object.assign(made.failures, { connect: 31004 })
    http.on('POST /api/v1/users/im-token/refresh', () => ({ userId: 'anna', imToken: 'new' }))
    await users.saveUser(anna)
    await session.ensureConnected()
    expect([session.phase, session.statusText]).toEqual(['failed', '聊天服务连接失败(code=31004)'])
    expect([connects(), http.requests.length]).toEqual([[1, 1], 1])
    expect(engine().calls.find(({ name }) => name === 'connect')?.args[0]).toBe('new')
    engine().changeStatus('tokenIncorrect')
    await settle()
    expect([session.phase, engines.length]).toEqual(['failed', 2])

    prepare = () => {}
    await session.ensureConnected({ forceReconnect: true })
    engine().changeStatus('tokenIncorrect')
    await settle()
    expect([session.phase, engines.length]).toEqual(['connected', 4])
  })

  test('an engine that is coming back gets eight seconds, then another takes its place', async () => {
    await users.saveUser(anna)
    await session.ensureConnected()
    engine().changeStatus('suspend')
    const restored = session.ensureConnected()
    await clock.pass(5000)
    engine().changeStatus('connected')
    await restored
    expect([session.phase, connects()]).toEqual(['connected', [1]])

    engine().changeStatus('suspend')
    engine().refusals.connect = 34001
    const replaced = session.ensureConnected()
    await clock.pass(16_000)
    await replaced
    expect([session.phase, connects()]).toEqual(['connected', [2, 1]])
    expect(options[1]).toEqual(options[0])
  })

  test('without a network the engine and what it has to send are left alone', async () => {
    await users.saveUser(anna)
    await session.ensureConnected()
    engine().changeStatus('networkUnavailable')
    await session.ensureConnected()
    expect([session.phase, session.statusText]).toEqual(['disconnected', '网络不可用，聊天能力已离线'])
    expect([connects(), engine().isDestroyed]).toEqual([[1], false])
  })

  test('coming back to an app that hasn’t let the user in yet connects nobody', async () => {
    users.user = anna
    comeBack()
    await settle()
    expect(connects()).toEqual([])
  })

  test('a failed connection is tried again when the user or the network comes back, and only then', async () => {
    prepare = (made) => Object.assign(made.failures, { connect: 30002 })
    await users.saveUser(anna)
    await session.ensureConnected()
    expect(session.statusText).toBe('聊天服务连接失败(code=30002)')
    await clock.pass(60_000)
    isOnline = false
    comeBack()
    await settle()
    expect(connects()).toEqual([1])
    isOnline = true
    engine().failures.connect = 0
    comeBack()
    await settle()
    expect([session.phase, connects()]).toEqual(['connected', [2]])

    session.close()
    await settle()
    expect([engine().isDestroyed, clock.pendingCount]).toEqual([true, 0])
  })

  test('a logout during the connect ends it, and the next user gets an engine of their own', async () => {
    prepare = (made) => made.silent.add('connect')
    await users.saveUser(anna)
    const first = session.ensureConnected()
    await settle()
    prepare = () => {}
    await users.clearLogin()
    await first
    expect([session.phase, session.statusText, engine().isDestroyed]).toEqual(['disconnected', '', true])
    await users.saveUser(ben)
    await session.ensureConnected()
    expect([session.phase, options.map((each) => each?.userId)]).toEqual(['connected', ['anna', 'ben']])
  })

  test('who takes over without a logout sees nothing of the one before', async () => {
    await users.saveUser(anna)
    await session.ensureConnected()
    const annas = engine()
    annas.conversations = [chat('x', { unreadCount: 3 })]
    await session.refreshUnreadCounters()
    const heard: unknown[] = []
    session.messageStream.listen((message) => heard.push(message))
    const saved = users.saveUser(ben)
    annas.receive(text())
    expect(await session.fetchConversations()).toEqual([])
    await saved
    await session.ensureConnected()
    await clock.pass(0)
    expect([session.phase, session.chatUnreadCount, heard, annas.isDestroyed]).toEqual([
      'connected',
      0,
      [],
      true,
    ])
  })

  test('a connection that turns out to be another user’s is closed', async () => {
    prepare = (made) => Object.assign(made, { userId: 'ben' })
    await users.saveUser(anna)
    await session.ensureConnected()
    expect([session.phase, session.statusText]).toEqual(['failed', '聊天服务连接失败'])
    expect(engine().isDestroyed).toBe(true)
  })

  test('another device ends the session', async () => {
    await users.saveUser(anna)
    await session.ensureConnected()
    await clock.pass(0)
    const seen: unknown[] = []
    session.connectionStatusStream.listen((status) => seen.push([status, session.phase]))
    engine().changeStatus('kickedOfflineByOtherClient')
    expect([session.statusText, seen]).toEqual(['当前登录账号已过期或在其他设备登录', []])
    await clock.pass(0)
    expect(seen).toEqual([['kickedOfflineByOtherClient', 'disconnected']])
    expect(onKickedOffline).toHaveBeenCalledOnce()
  })
})

describe('conversations and messages', () => {
  beforeEach(async () => {
    await users.saveUser(anna)
    await session.ensureConnected()
    await clock.pass(0)
    engine().calls.length = 0
  })

  test('each message is heard in order, later; only what concerns conversations counts', async () => {
    const heard: unknown[] = []
    session.messageStream.listen((message) => heard.push(message.messageUId))
    session.receivedMessageStream.listen(({ message, offline }) => heard.push([message.messageUId, offline]))
    const before = session.conversationRevision
    engine().receive(text({ messageUId: '1' }), true)
    engine().receive(text({ messageUId: '2', conversationType: 'chatroom' }))
    engine().receive(
      text({ messageUId: '3', messageType: 'nativeCustom', messageIdentifier: 'VT:LiveRoomEvent' }),
    )
    session.publishLocalMessage(text({ messageUId: '4' }))
    expect([heard, session.conversationRevision - before]).toEqual([[], 2])
    await clock.pass(0)
    expect(heard).toEqual(['1', ['1', true], '2', ['2', false], '3', ['3', false], '4', ['4', false]])
  })

  test('an intercepted message reaches nobody, and a failing interceptor holds nothing back', async () => {
    const heard: unknown[] = []
    session.messageStream.listen((message) => heard.push(message.messageUId))
    session.incomingMessageInterceptor = ({ messageUId }) => {
      if (messageUId === '2') throw new Error('broken')
      return messageUId === '1'
    }
    for (const messageUId of ['1', '2']) engine().receive(text({ messageUId }))
    await clock.pass(0)
    expect(heard).toEqual(['2'])
  })

  test('a burst of messages is counted once, and a listener that takes long leaves the screen its time', async () => {
    let inThisTask = 0
    let most = 0
    const { after } = clock
    clock.after = (ms, run) =>
      after(ms, () => {
        inThisTask = 0
        run()
      })
    let elapsed = 0
    clock.elapsed = () => elapsed
    session.messageStream.listen(() => {
      elapsed++
      most = Math.max(most, ++inThisTask)
    })
    for (let at = 0; at < 100; at++) engine().receive(text())
    await clock.pass(99)
    expect([elapsed, most, engine().countOf('getTotalUnreadCount')]).toEqual([100, 8, 0])
    await clock.pass(1)
    expect(engine().countOf('getTotalUnreadCount')).toBe(1)
  })

  test('a count that a change has overtaken is read again', async () => {
    engine().conversations = [chat('x', { unreadCount: 3 })]
    const running = session.refreshUnreadCounters()
    engine().conversations = [chat('x', { unreadCount: 1 })]
    await Promise.all([running, session.refreshUnreadCounters(), session.refreshUnreadCounters()])
    expect([session.chatUnreadCount, engine().countOf('getTotalUnreadCount')]).toEqual([1, 2])
    engine().failures.getTotalUnreadCount = 1
    engine().conversations = []
    await session.refreshUnreadCounters()
    expect([session.totalUnreadCount, session.chatUnreadCount]).toEqual([1, 0])
  })

  test('every conversation is found once, however many are pinned', async () => {
    engine().conversations = Array.from({ length: 122 }, (_, at) =>
      chat(`${at}`, { operationTime: at + 1, top: at < 60 }),
    )
    const found = await session.fetchConversations()
    expect(new Set(found.map(({ targetId }) => targetId)).size).toBe(122)
    expect([found.length, engine().countOf('getConversations')]).toEqual([122, 3])
  })

  test('a conversation is read when either this device or the service knows it', async () => {
    const conversation = chat('x', { unreadCount: 3, lastMessage: text({ sentTime: 7 }) })
    Object.assign(engine().failures, { clearUnreadCount: 1, syncConversationReadStatus: 1 })
    await session.markConversationRead(conversation)
    expect(conversation.unreadCount).toBe(3)
    engine().failures.syncConversationReadStatus = 0
    await session.markConversationRead(conversation)
    expect(conversation.unreadCount).toBe(0)
    expect(engine().calls.find(({ name }) => name === 'clearUnreadCount')?.args[1]).toBe(7)
  })

  test('without a connection the history is this device’s own', async () => {
    await session.fetchMessages(chat('x'), 0)
    engine().changeStatus('suspend')
    await session.fetchMessages(chat('x'), 0)
    const policies = engine()
      .calls.filter(({ name }) => name === 'getMessages')
      .map(({ args }) => args[2])
    expect(policies).toEqual(['localThenRemote', 'local'])
  })

  test('an own message names its sender, and never by the phone number', async () => {
    await session.sendNativeCustomMessage(chat('x'), 'KQ:CallSummary', {})
    expect(engine().messages.at(-1)?.userInfo).toEqual({ userId: 'anna', name: 'anna', portrait: '' })
  })

  test('a message of the app’s own shows at once and how it went, and goes out though its sender signs out', async () => {
    const shown: unknown[] = []
    session.messageStream.listen(({ localExtra, sentStatus }) => shown.push([localExtra, sentStatus]))
    expect(await session.sendNativeCustomMessage(chat('x'), 'KQ:CallSummary', {}, 'k')).toBe(0)
    engine().failures.sendMessage = 405
    expect(await session.sendNativeCustomMessage(chat('x'), 'KQ:CallSummary', {}, 'k')).toBe(405)
    await clock.pass(0)
    const states = ['sending', 'sending', 'sent', 'sending', 'sending', 'failed']
    expect(shown).toEqual(states.map((state) => ['veltrano_im_local_key:k', state]))
    const { messages } = engine()
    void session.sendNativeCustomMessage(chat('x'), 'VT:CallSignal', { type: 'end' })
    await users.clearLogin()
    expect(messages.at(-1)).toMatchObject({ messageIdentifier: 'VT:CallSignal' })
  })

  test('without a connection, what counts is whether a chatroom was joined or left last', async () => {
    engine().changeStatus('suspend')
    await session.leaveChatRoom('r1')
    await session.leaveChatRoom('r2')
    const joined = [session.joinChatRoom('r2'), session.joinChatRoom('r1')]
    await session.leaveChatRoom('r1')
    await settle()
    engine().changeStatus('connected')
    await Promise.all(joined)
    const calls = engine().calls.filter(({ name }) => name.endsWith('ChatRoom'))
    expect(calls.map(({ name, args }) => [name, args[0]])).toEqual([
      ['leaveChatRoom', 'r1'],
      ['joinChatRoom', 'r2'],
    ])
  })

  test('changes of a chatroom come with clean names, or not at all', async () => {
    const heard: unknown[] = []
    session.chatRoomEntryChanges.listen((change) => heard.push(change))
    engine().onChatRoomEntriesChanged?.('update', ' r1 ', { ' vt-seats ': '[]', ' ': 'x' })
    engine().onChatRoomEntriesChanged?.('update', '  ', { a: '1' })
    engine().onChatRoomEntriesChanged?.('remove', 'r1', { '': '1' })
    await clock.pass(0)
    expect(heard).toEqual([{ operationType: 'update', roomId: 'r1', entries: new Map([['vt-seats', '[]']]) }])
  })
})
