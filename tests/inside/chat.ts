import { registry } from '../../src/lib_base/controller/registry'
import { AppServiceRegistry } from '../../src/manager/app_service_registry'
import { ImSessionManager } from '../../src/manager/im/im_session_manager'
import { UserManager } from '../../src/manager/user/user_manager'
import { previewTextForMessage } from '../../src/model/im/im_message_util'
import { fileStore } from '../../src/platform/files/browser_file_store'
import type { ImConversation } from '../../src/platform/im/im_conversation'
import type { ImMessage } from '../../src/platform/im/im_message'
import { ImProfileStore } from '../../src/service/im/im_profile_store'

/** Runs in the app's own page: the IM session of whoever is signed in there, in the hands of a test. */
await AppServiceRegistry.ensureRegistered()
export const users = registry.find(UserManager)
export const profiles = registry.find(ImProfileStore)
export const session = registry.find(ImSessionManager)
// A phone that has just come home has its messaging a moment later.
await session.ensureConnected()

/** What came from others since this was loaded. */
export const received: ImMessage[] = []
session.messageStream.listen((message) => received.push(message))

export const chatWith = (targetId: string): ImConversation => ({ conversationType: 'private', targetId })

/** The code that the send ended with. */
async function send(message: ImMessage | undefined): Promise<number | undefined> {
  if (!message) throw new Error('the message was not made')
  let result: number | undefined
  await session.sendMessage(
    message,
    () => {},
    (code) => {
      result = code
    },
  )
  return result
}

export const sendText = async (targetId: string, text: string) =>
  send(await session.createTextMessage(chatWith(targetId), text))

/** Asks somebody into a voice room, as its people do. */
export async function inviteToRoom([targetId, roomId]: readonly [string, string]) {
  const button = { text: '立即点击进入', path: `/live-room?roomId=${roomId}` }
  const invitation = { content: '来找我一起玩吧', button, bizType: 'LIVE_ROOM_INVITE' }
  return session.sendNativeCustomMessage(chatWith(targetId), 'KQ:SysNotify', invitation)
}

export async function sendPicture(targetId: string): Promise<number | undefined> {
  const canvas = new OffscreenCanvas(600, 300)
  canvas.getContext('2d')?.fillRect(0, 0, 600, 300)
  await fileStore.write('/tmp/picture.png', await canvas.convertToBlob())
  return send(await session.createImageMessage(chatWith(targetId), '/tmp/picture.png'))
}

/** The newest page of a chat as lists would show it, the oldest first. */
export async function historyWith(targetId: string): Promise<readonly string[]> {
  const messages = await session.fetchMessages(chatWith(targetId), 0)
  return messages.map(previewTextForMessage).reverse()
}
