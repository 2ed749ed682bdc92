import { beforeEach, expect, test, vi } from 'vitest'
import { EventStream } from '../../lib_base/util/event_stream'
import { memoryImSession } from '../../manager/im/memory_im_session'
import { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import type { ImMessage } from '../../platform/im/im_message'
import { ChatDetailLogic } from './chat_detail_logic'

const toast = vi.hoisted(() => vi.fn())
vi.mock('../../lib_base/widgets/basic/app_toast', () => ({ AppToast: { show: toast } }))

let im: Awaited<ReturnType<typeof memoryImSession>>
let info: object
let lifeCycle: {
  state: AppLifeCycleState
  onChange: (listener: (state: AppLifeCycleState) => void) => () => void
}
const changes = new EventStream<AppLifeCycleState>()

const text = (fields: Partial<ImMessage> = {}): ImMessage =>
  ({
    conversationType: 'private',
    targetId: 'ann',
    messageType: 'text',
    text: 'hi',
    direction: 'receive',
    senderUserId: 'ann',
    ...fields,
  }) as ImMessage

beforeEach(async () => {
  toast.mockClear()
  im = await memoryImSession()
  info = {}
  lifeCycle = { state: 'resumed', onChange: (listener) => changes.listen(listener) }
})

async function open(args: Partial<ImChatRouteArgs> = {}): Promise<ChatDetailLogic> {
  const chat = new ChatDetailLogic(new ImChatRouteArgs({ targetUserId: 'ann', ...args }), {
    ...im,
    lifeCycle,
    imApi: { fetchChatInfo: async () => ImChatInfoVm.fromJson(info as never) },
    profiles: {
      getCachedProfile: () => undefined,
      getSingleProfile: async (userId) => ImChatProfile.fromJson({ userId, nickname: '安' }),
    },
    mediaPickerService: { pickImages: async () => [], captureImage: async () => undefined },
  })
  chat.open()
  await im.clock.pass(0)
  return chat
}

const textsOf = (chat: ChatDetailLogic) => chat.messages.rows.map((row) => [row.previewText, row.sendState])

test('a chat opens with its history, and a text goes out once', async () => {
  im.engine.messages = [text({ sentTime: 1, messageUId: 'a' })]
  const chat = await open()
  expect([chat.pageTitle, chat.statusText, chat.sendUnavailableReason, toast.mock.calls]).toEqual([
    '安',
    '在线',
    '',
    [],
  ])
  const sent = [chat.sending.sendText(' 你好 '), chat.sending.sendText(' 你好 ')]
  expect(chat.sending.isSending).toBe(true)
  expect(await Promise.all(sent)).toEqual([true, false])
  expect(textsOf(chat)).toEqual([
    ['hi', 'received'],
    ['你好', 'sent'],
  ])
})
