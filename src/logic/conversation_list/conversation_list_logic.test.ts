import { beforeEach, expect, test } from 'vitest'
import { leavesNothing } from '../../lib_base/testing/leaves_nothing'
import { fakeImSession } from '../../manager/im/fake_im_session'
import { formatConversationTime } from '../../model/im/im_time_util'
import { AppBannerItem } from '../../model/system/app_banner'
import type { ImConversation } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import { ConversationListLogic } from './conversation_list_logic'

type Im = Awaited<ReturnType<typeof fakeImSession>>

const chat = (targetId: string, fields: object = {}): ImConversation => ({
  conversationType: 'private',
  targetId,
  operationTime: 1,
  ...fields,
})
const from = (targetId: string, text: string, sentTime: number): ImMessage => ({
  conversationType: 'private',
  targetId,
  messageType: 'text',
  text,
  sentTime,
})

let im: Im
let asked: (readonly string[])[]
let bannerLoads: number
let areBannersGone: boolean

function make(clock = im.clock): ConversationListLogic {
  return new ConversationListLogic({
    ...im,
    clock,
    profiles: {
      getCachedProfiles: () => new Map(),
      async prefetchProfiles(ids) {
        asked.push(ids)
        return new Map()
      },
    },
    bannerApi: {
      async fetchBanners() {
        bannerLoads++
        if (areBannersGone) throw new Error('获取 banner 失败')
        return [AppBannerItem.fromJson({ id: '1', image: 'a' })]
      },
    },
  })
}

async function open(): Promise<ConversationListLogic> {
  const list = make()
  list.open()
  await im.clock.pass(0)
  return list
}

const names = (list: ConversationListLogic) => list.items.map((row) => row.targetUserId).join(' ')

beforeEach(async () => {
  im = await fakeImSession()
  asked = []
  bannerLoads = 0
  areBannersGone = false
})

test('a row says when somebody wrote, also in an app that stays open', async () => {
  // By now it is the same year everywhere.
  im.clock.leap(48 * 3_600_000)
  im.engine.conversations = [chat('ann', { operationTime: im.clock.now() })]
  const list = await open()
  const said: string[] = []
  list.effect(() => void said.push(formatConversationTime(list.items[0]!.sentAt, list.now)))
  await im.clock.pass(24 * 3_600_000 + 60_000)
  expect([new Set(said).size, said.at(-1)]).toEqual([2, '昨天'])
})

test('two strangers write within one refresh, and both are there', async () => {
  im.engine.conversations = [chat('ann')]
  const list = await open()
  const read = im.engine.getConversations.bind(im.engine)
  const writers = ['bo', 'cy']
  im.engine.getConversations = async (...args) => {
    const code = await read(...args)
    // The message comes in after the list was read.
    const writer = writers.shift()
    if (writer) {
      im.engine.conversations.push(chat(writer, { operationTime: 2 }))
      im.engine.receive(from(writer, '在吗', 2))
    }
    return code
  }
  await list.refreshConversations({ silent: true })
  await im.clock.pass(0)
  expect(names(list)).toBe('bo cy ann')
  expect(list.isRefreshing).toBe(false)
})

test('what this device knows is there before the connection, and without one', async () => {
  im.engine.conversations = [chat('ann')]
  im.engine.silent.add('connect')
  const list = await open()
  expect([names(list), list.state, list.isRefreshing]).toEqual(['ann', 'idle', true])
  await im.session.saveDraft(chat('ann'), '写到一半')
  await im.clock.pass(0)
  expect([list.items[0]?.draftText, list.isRefreshing]).toEqual(['写到一半', true])
  expect(list.connectionHint).not.toBe('')
})

test('without rows a failed connection shows as such, until there is one', async () => {
  im.engine.failures.connect = 30001
  const list = await open()
  expect([list.state, list.viewStateError?.message]).toEqual(['error', '聊天服务连接失败(code=30001)'])
  delete im.engine.failures.connect
  await list.retryConnection()
  expect([list.state, list.connectionHint]).toEqual(['empty', ''])
})

test('a connection that comes while the tab is read brings what came with it', async () => {
  im.engine.failures.connect = 30001
  const list = await open()
  const read = im.engine.getConversations.bind(im.engine)
  im.engine.getConversations = (types, startTime, count, { onSuccess, onError }) => {
    const late = (found: readonly ImConversation[]) => void im.clock.after(100, () => onSuccess(found))
    return read(types, startTime, count, { onSuccess: late, onError })
  }
  void list.refreshConversations()
  // What this device knew before has been read, and is read again.
  await im.clock.pass(150)
  im.engine.conversations = [chat('ann')]
  im.engine.changeStatus('connected')
  await im.clock.pass(1_000)
  expect([names(list), list.state]).toEqual(['ann', 'idle'])
})

test('who has signed out sees no refresh, whatever the session tells of its end', async () => {
  im.engine.conversations = [chat('ann')]
  const list = await open()
  await im.users.clearLogin()
  await im.clock.pass(60_000)
  expect(list.isRefreshing).toBe(false)
})

test('what the user does with a conversation shows at once; what fails changes nothing', async () => {
  im.engine.conversations = [chat('ann', { operationTime: 2 }), chat('bo')]
  const list = await open()
  const bo = () => list.items.find((row) => row.targetUserId === 'bo')!
  await list.actions.togglePinned(bo())
  await list.actions.toggleMuted(bo())
  expect([names(list), bo().isPinned, bo().isMuted]).toEqual(['bo ann', true, true])
  await im.clock.pass(0)
  await list.actions.toggleMuted(bo())
  im.engine.failures.changeConversationTopStatus = 1
  im.engine.failures.removeConversation = 1
  await list.actions.togglePinned(bo())
  await list.actions.delete(bo())
  await im.clock.pass(0)
  expect([names(list), bo().isPinned, bo().isMuted]).toEqual(['bo ann', true, false])
  delete im.engine.failures.removeConversation
  for (const row of list.items) await list.actions.delete(row)
  expect(list.state).toBe('empty')
})

test('people are asked after when their rows come into sight', async () => {
  im.engine.conversations = Array.from({ length: 30 }, (_, at) =>
    chat(`${at + 10}`, { operationTime: 99 - at }),
  )
  const list = await open()
  asked = []
  const scroll = async (top: number, height = 700) => {
    list.followScroll(top, height)
    await im.clock.pass(100)
    return `${asked.at(-1)?.at(0)} ${asked.at(-1)?.at(-1)}`
  }
  await list.refreshConversations({ silent: true })
  expect(await scroll(0, 0)).toBe('10 29')
  expect(await scroll(150)).toBe('10 23')
  expect(await scroll(1000)).toBe('18 31')
  await scroll(1001)
  expect(asked).toHaveLength(3)
  list.followScroll(0, 700)
  expect(await scroll(9999)).toBe('39 39')
  expect(asked).toHaveLength(4)
})

test('banners come along every ten minutes, soon after a failure, and whenever the user pulls', async () => {
  const list = await open()
  const comesAfter = async (ms: number, how = { silent: true }) => {
    const before = bannerLoads
    await im.clock.pass(ms)
    await list.refreshConversations(how)
    return bannerLoads - before
  }
  expect([bannerLoads, list.messageBanners.length]).toEqual([1, 1])
  expect(await comesAfter(300_000)).toBe(0)
  expect(await comesAfter(0, { silent: false })).toBe(1)
  areBannersGone = true
  expect(await comesAfter(600_000)).toBe(1)
  expect(await comesAfter(5_000)).toBe(0)
  expect(await comesAfter(5_000)).toBe(1)
  expect(list.messageBanners).toHaveLength(1)
})

test('a tab that closes leaves nothing behind', () =>
  leavesNothing(async (clock) => {
    const list = make(clock)
    list.open()
    list.close()
  }))
