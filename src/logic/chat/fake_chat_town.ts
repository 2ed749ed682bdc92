import { EventStream } from '../../lib_base/util/event_stream'
import { fakeImSession } from '../../manager/im/fake_im_session'
import { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import type { FakeImSdk } from '../../platform/im/fake_im_sdk'
import type { ImMessage } from '../../platform/im/im_message'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { ChatDetailLogic, type ChatDetailLogicOptions } from './chat_detail_logic'

/** A message from Ann, as the engine gives it. */
export const fromAnn = (fields: object = {}): ImMessage => {
  const content = { messageType: 'text', text: '在吗', direction: 'receive', senderUserId: 'ann' }
  return { conversationType: 'private', targetId: 'ann', ...content, ...fields } as ImMessage
}

/** `count` texts, one a second; the first is "1". */
export const historyOf = (count: number): ImMessage[] =>
  Array.from({ length: count }, (_, at) =>
    fromAnn({ text: `${at + 1}`, sentTime: (at + 1) * 1000, messageUId: `u${at + 1}` }),
  )

/** For tests: chats with Ann over an engine in memory, and what the test says of her and of the phone. */
export async function chatTown() {
  const im = await fakeImSession()
  const lifeCycles = new EventStream<AppLifeCycleState>()
  const town = {
    ...im,
    /** What the back end answers about the chat. It fails when there is nothing. */
    info: {} as object | undefined,
    profile: {} as object,
    preferences: memoryPreferences(),
    lifeCycle: {
      state: 'resumed' as AppLifeCycleState,
      onChange: (listener: (state: AppLifeCycleState) => void) => lifeCycles.listen(listener),
    },
    async move(state: AppLifeCycleState): Promise<void> {
      town.lifeCycle.state = state
      lifeCycles.emit(state)
      await im.clock.pass(0)
    },
    make: (args: object = {}, options: ChatDetailLogicOptions = {}) =>
      new ChatDetailLogic(new ImChatRouteArgs({ targetUserId: 'ann', ...args }), {
        ...im,
        lifeCycle: town.lifeCycle,
        preferences: town.preferences,
        imApi: {
          async fetchChatInfo() {
            if (!town.info) throw new Error('获取会话信息失败')
            return ImChatInfoVm.fromJson(town.info as Record<string, unknown>)
          },
        },
        profiles: {
          getCachedProfile: () => undefined,
          getSingleProfile: async (userId) =>
            ImChatProfile.fromJson({ userId, nickname: '安', ...town.profile }),
        },
        mediaPickerService: { pickImages: async () => [], captureImage: async () => undefined },
        ...options,
      }),
    /** A chat on the screen, with everything loaded that can be. */
    async open(args?: object, options?: ChatDetailLogicOptions): Promise<ChatDetailLogic> {
      const chat = town.make(args, options)
      chat.open()
      chat.show()
      await im.clock.pass(0)
      return chat
    },
  }
  return town
}

export type ChatTown = Awaited<ReturnType<typeof chatTown>>

type Held = 'connect' | 'getMessages' | 'getDraftMessage' | 'sendMessage' | 'downloadMediaMessage'

/** Keeps an operation of the engine waiting until the result is called. */
export function hold(engine: FakeImSdk, name: Held) {
  let go = () => {}
  const gate = new Promise<void>((done) => {
    go = done
  })
  const target = engine as unknown as Record<string, (...args: unknown[]) => Promise<number>>
  const run = target[name]!
  target[name] = async (...args) => {
    await gate
    return run.apply(engine, args)
  }
  return () => {
    delete target[name]
    go()
  }
}

export const textsOf = (chat: ChatDetailLogic): string =>
  chat.messages.rows.map((row) => row.previewText).join(' ')
