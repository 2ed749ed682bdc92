import { registry } from '../../src/lib_base/controller/registry'
import { AppServiceRegistry } from '../../src/manager/app_service_registry'
import { sendOutsideRoomChatGift } from '../../src/manager/gift/outside_room_gifts'
import { ImSessionManager } from '../../src/manager/im/im_session_manager'
import { UserManager } from '../../src/manager/user/user_manager'
import { previewTextForMessage } from '../../src/model/im/im_message_util'
import type { ImMessage } from '../../src/platform/im/im_message'

/** Runs in the app's own page: what people do of an evening, over whatever line. */
await AppServiceRegistry.ensureRegistered()
const users = registry.find(UserManager)
const session = registry.find(ImSessionManager)
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
const chatWith = (targetId: string) => ({ conversationType: 'private', targetId }) as const

/** Done when the message is stored on this phone. Then it is on its way, however long that takes. */
const deliver = (message: ImMessage) =>
  new Promise<void>((done, fail) => {
    session
      .sendMessage(
        message,
        () => done(),
        () => done(),
      )
      .catch(fail)
  })

/** An app that has just started may know no chats yet. Whoever opens one makes it connect. */
async function chatting<T>(run: () => Promise<T>): Promise<T> {
  for (;;) {
    await session.ensureConnected()
    try {
      return await run()
    } catch {
      await pause(500)
    }
  }
}

export const say = ([targetId, text]: readonly [string, string]): Promise<void> =>
  chatting(async () => deliver((await session.createTextMessage(chatWith(targetId), text))!))

/** Tries again until the back end says that the gift has arrived, as somebody does who means it. */
export async function giveRose(targetId: string): Promise<void> {
  for (;;) {
    try {
      await sendOutsideRoomChatGift({ id: 'rose' }, 1, targetId, users)
      return
    } catch {
      await pause(500)
    }
  }
}

/** All of a chat, the oldest first. */
async function messagesWith(targetId: string): Promise<readonly ImMessage[]> {
  const all: ImMessage[] = []
  for (;;) {
    const before = all.at(-1)?.sentTime ?? 0
    const page = await chatting(() => session.fetchMessages(chatWith(targetId), before))
    if (page.length === 0) return all.reverse()
    all.push(...page)
  }
}

/** Taps all red dots. Gives how many there were. */
export async function sendAgain(targetIds: readonly string[]): Promise<number> {
  const all = (await Promise.all(targetIds.map(messagesWith))).flat()
  const unsent = all.filter(({ sentStatus }) => sentStatus === 'failed')
  for (const message of unsent) void deliver(message)
  return unsent.length
}

/** What the phone shows: the balance, and the chat with each of them. */
export async function beliefs(targetIds: readonly string[]): Promise<Readonly<Record<string, unknown>>> {
  const chats = targetIds.map(async (id) => [id, (await messagesWith(id)).map(previewTextForMessage)])
  return { diamonds: users.user.diamonds, ...Object.fromEntries(await Promise.all(chats)) }
}
