import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { logger } from '../../lib_base/log/x_log'
import type { ImReceivedMessage } from '../../model/im/im_session'
import { FakeImSdk } from '../../platform/im/fake_im_sdk'
import type { ImImageMessage, ImTextMessage } from '../../platform/im/im_message'
import { RongcloudImSdkGateway } from './im_sdk_gateway'

const peer = { conversationType: 'private', targetId: 'peer' } as const
const text: ImTextMessage = { ...peer, messageType: 'text', text: '你好' }
const picture: ImImageMessage = { ...peer, messageType: 'image', local: '/a.jpg' }

let engines: FakeImSdk[]
let gateway: RongcloudImSdkGateway
let warnings: string[]

beforeEach(() => {
  engines = []
  gateway = new RongcloudImSdkGateway({
    async createSdk() {
      const engine = new FakeImSdk()
      engines.push(engine)
      return engine
    },
  })
  warnings = []
  vi.spyOn(logger, 'info').mockImplementation(() => {})
  vi.spyOn(logger, 'warning').mockImplementation((line) => void warnings.push(line))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function engine(): Promise<FakeImSdk> {
  await gateway.create('key')
  return engines.at(-1) as FakeImSdk
}

test('an engine is made once for a key and knows the six messages of the app', async () => {
  await Promise.all([gateway.create('key'), gateway.create(' key ')])
  expect(engines).toHaveLength(1)
  const registered = (at: number) =>
    engines[at]?.calls.filter((call) => call.name === 'registerNativeCustomMessage').map((call) => call.args)
  expect(registered(0)).toEqual([
    ['KQ:Gift', 'counted'],
    ['KQ:CallSummary', 'counted'],
    ['VT:CallSignal', 'none'],
    ['KQ:LogUploadCommand', 'none'],
    ['KQ:SysNotify', 'counted'],
    ['VT:LiveRoomEvent', 'none'],
  ])
  await gateway.create('other')
  expect(engines.map((each) => each.isDestroyed)).toEqual([true, false])
  expect(registered(1)).toHaveLength(6)
  await expect(gateway.create('  ')).rejects.toThrow('融云 App Key 不能为空')
})

test('a message that the engine refuses to know is logged and the others go on', async () => {
  gateway = new RongcloudImSdkGateway({
    async createSdk() {
      const refusing = new FakeImSdk()
      refusing.refusals.registerNativeCustomMessage = 7
      return refusing
    },
  })
  await gateway.create('key')
  expect(gateway.hasEngine).toBe(true)
  expect(warnings).toHaveLength(6)
  expect(warnings[1]).toBe('IM SDK CallSummary native custom 注册失败: code=7')
})

test('listeners hear every engine, and nothing of one that is gone', async () => {
  const heard: ImReceivedMessage[] = []
  gateway.registerListeners({
    onMessageReceived: (received) => heard.push(received),
    onConnectionStatusChanged() {},
    onChatRoomEntriesChanged() {},
  })
  const first = await engine()
  first.onMessageReceived?.(text, undefined)
  first.onMessageReceived?.(undefined, true)
  await gateway.create('other')
  first.onMessageReceived?.(text, true)
  engines[1]?.onMessageReceived?.(text, true)
  expect(heard.map((each) => each.offline)).toEqual([false, true])
})

test('connect answers with a code, also when it is refused at once', async () => {
  const sdk = await engine()
  expect(await gateway.connect('token')).toEqual({ code: 0, userId: 'me' })
  sdk.refusals.connect = 34001
  expect(await gateway.connect('token')).toEqual({ code: 34001, userId: '' })
})

test('what waits for an engine fails when it ends, and later calls do not wait for it', async () => {
  const sdk = await engine()
  sdk.silent.add('connect').add('getMessages')
  sdk.sendMessage = async (message, callback) => {
    callback.onSaved({ ...message, messageId: 7 })
    return 0
  }
  const results: unknown[] = []
  const sent = gateway.sendMessage(
    text,
    () => {},
    (code, message) => results.push(code, message?.messageId),
  )
  const open = [gateway.connect('token'), gateway.getMessages(peer, 'local', 0), sent]
  const outcomes = Promise.allSettled(open)
  await gateway.disconnect({ receivePush: false })
  for (const outcome of await outcomes) {
    expect(outcome).toMatchObject({ status: 'rejected', reason: { message: '融云 IM 尚未初始化' } })
  }
  expect(results).toEqual([-1, 7])
  expect(sdk.calls.at(-1)).toEqual({ name: 'disconnect', args: [false] })
  await expect(gateway.getDraftMessage(peer)).rejects.toThrow('融云 IM 尚未初始化')

  await gateway.create('key')
  expect(await gateway.connect('token')).toEqual({ code: 0, userId: 'me' })
})

test.each([
  [
    'getTotalUnreadCount',
    () => gateway.getTotalUnreadCount(),
    '获取未读数失败(code=5)',
    'IM SDK 获取总未读数调用失败: code=5',
    'IM SDK 获取总未读数失败: code=5',
  ],
  [
    'syncConversationReadStatus',
    () => gateway.syncConversationReadStatus(peer, 9),
    '同步已读状态失败(code=5)',
    'IM SDK 同步会话已读调用失败: code=5 conversationType=private targetId=peer channelId= timestamp=9',
    'IM SDK 同步会话已读回调失败: code=5 conversationType=private targetId=peer channelId= timestamp=9',
  ],
  [
    'changeConversationNotificationLevel',
    () => gateway.changeConversationNotificationLevel(peer, true),
    '设置消息免打扰失败(code=5)',
    'IM SDK 设置会话免打扰调用失败: code=5 conversationType=private targetId=peer channelId= muted=true',
    'IM SDK 设置会话免打扰回调失败: code=5 conversationType=private targetId=peer channelId= muted=true',
  ],
  [
    'joinChatRoom',
    () => gateway.joinChatRoom('r1'),
    '加入聊天室失败(5): r1',
    'IM SDK 加入聊天室调用失败: code=5 targetId=r1',
    'IM SDK 加入聊天室回调失败: code=5 targetId=r1',
  ],
  [
    'getChatRoomAllEntries',
    () => gateway.getChatRoomAllEntries('r1'),
    '加载聊天室属性失败(5): r1',
    'IM SDK 拉取聊天室属性调用失败: code=5 targetId=r1',
    'IM SDK 拉取聊天室属性回调失败: code=5 targetId=r1',
  ],
] as const)('%s fails alike when refused at once and in the callback', async (name, run, error, ...lines) => {
  const sdk = await engine()
  sdk.refusals[name] = 5
  await expect(run()).rejects.toThrow(error)
  sdk.refusals[name] = 0
  sdk.failures[name] = 5
  await expect(run()).rejects.toThrow(error)
  expect(warnings).toEqual(lines)
})

test('a refused list of conversations may still come within two seconds', async () => {
  const sdk = await engine()
  vi.useFakeTimers()
  const conversation = { ...peer, operationTime: 1 }
  sdk.getConversations = async (_types, _start, _count, callback) => {
    setTimeout(() => callback.onSuccess([conversation]), 1900)
    return 33
  }
  const late = gateway.getConversations(0)
  await vi.advanceTimersByTimeAsync(1900)
  expect(await late).toEqual([conversation])

  sdk.getConversations = async () => 33
  const never = expect(gateway.getConversations(0)).rejects.toThrow('获取会话列表失败(code=33)')
  await vi.advanceTimersByTimeAsync(2000)
  await never
})

test('a chatroom that never answers is given up after 30 seconds', async () => {
  const sdk = await engine()
  sdk.silent.add('joinChatRoom')
  vi.useFakeTimers()
  const joined = expect(gateway.joinChatRoom('r1')).rejects.toThrow('超时')
  await vi.advanceTimersByTimeAsync(30_000)
  await joined
})

test('a send tells its outcome, and fails only when it is refused at once', async () => {
  const sdk = await engine()
  const events: unknown[] = []
  const send = (message: typeof text | typeof picture) =>
    gateway.sendMessage(
      message,
      (saved) => events.push(saved?.sentStatus),
      (code) => events.push(code),
    )
  sdk.failures.sendMessage = 405
  await send(text)
  expect(events.splice(0)).toEqual(['sending', 405])

  // A picture without a file on the device has nothing to upload.
  await send({ ...picture, local: ' ' })
  expect([sdk.countOf('sendMessage'), sdk.countOf('sendMediaMessage')]).toEqual([2, 0])
  await send(picture)
  expect(sdk.countOf('sendMediaMessage')).toBe(1)

  events.length = 0
  sdk.sendMediaMessage = async (_message, callback) => {
    callback.onCanceled(undefined)
    return 0
  }
  await send(picture)
  expect(events.splice(0)).toEqual([-1])

  sdk.refusals.sendMessage = 8
  await expect(send(text)).rejects.toThrow('发送消息失败(code=8)')
  expect(events).toEqual([])
})

test('a download that fails in any way gives nothing', async () => {
  const sdk = await engine()
  expect((await gateway.downloadMediaMessage(picture))?.local).toBe('/downloaded')
  sdk.failures.downloadMediaMessage = 1
  expect(await gateway.downloadMediaMessage(picture)).toBeUndefined()
  sdk.refusals.downloadMediaMessage = 1
  expect(await gateway.downloadMediaMessage(picture)).toBeUndefined()
})
