import { Blacklist } from '../../sandbox/im/blacklist'
import { ImService } from '../../sandbox/im/im_service'
import type { FakeClock } from '../../src/lib_base/testing/fake_clock'
import type { ConversationActions } from '../../src/logic/conversation_list/conversation_actions'
import type { ImConversationItemVm } from '../../src/model/im/im_view_models'
import { badWord } from '../support/rongcloud/rongcloud_chats'
import type { ChatPhone } from './chat_phone'
import type { ChatWindow } from './chat_window'
import type { Acts } from './walks'

/** Who does something, whom it is about, and what they write if they do. */
export interface ChatDoing {
  readonly phone: ChatPhone
  readonly other: string
  readonly text: string
  /** Everybody's. */
  readonly clock: FakeClock
}

type Act = (doing: ChatDoing) => unknown

/** Something that is done in the app, by who is signed in and looks at it. */
const inApp =
  (act: (window: ChatWindow, doing: ChatDoing) => unknown): Act =>
  (doing) => {
    const { account, window } = doing.phone
    if (!account || !window) return undefined
    if (window.lifeCycle.state !== 'resumed') window.look('resumed')
    return act(window, doing)
  }

/** Something that the user does with a chat, if it is in their list. */
const inList = (
  act: (actions: ConversationActions, item: ImConversationItemVm, doing: ChatDoing) => unknown,
) =>
  inApp((window, doing) => {
    const { list } = window
    const item = list?.items.find(({ targetUserId }) => targetUserId === doing.other)
    return list && item && window.run(() => act(list.actions, item, doing))
  })

/** Something that happens to the user, whatever their phone does. */
const fromOutside =
  (act: (im: ImService, doing: ChatDoing, blacklist: Blacklist) => void): Act =>
  (doing) => {
    const { sandbox } = doing.phone.town
    sandbox.world.transaction(() => act(sandbox.service(ImService), doing, sandbox.service(Blacklist)))
  }

export const chatActs = {
  'signs in': [5, ({ phone }) => phone.account || phone.signIn()],
  'signs out': [1, ({ phone }) => phone.signOut()],
  'turns away': [2, ({ phone }) => phone.window?.look('hidden')],
  'looks again': [3, ({ phone }) => phone.window?.look('resumed')],
  'loses the line': [4, ({ phone }) => phone.setNetwork(false)],
  'hears nothing': [3, ({ phone }) => phone.line.set('dead')],
  'has a line': [8, ({ phone }) => phone.setNetwork(true)],
  'sleeps a week': [1, ({ clock }) => clock.leap(7 * 86_400_000)],
  'has no room for a moment': [1, ({ phone }) => phone.loseRoom()],
  reloads: [3, ({ phone }) => phone.window && phone.reload()],
  'opens a window': [2, ({ phone }) => phone.windows.length === 1 && phone.openWindow()],
  'goes to the other window': [2, ({ phone }) => phone.windows[0]?.page.focus()],
  'closes a window': [2, ({ phone }) => phone.closeWindow()],

  'opens a chat': [10, inApp((window, { other }) => window.openChat(other))],
  'closes the chat': [5, inApp((window) => window.closeChat())],
  writes: [20, inApp((window, { other, text }) => window.write(other, text))],
  'writes a word that RongCloud replaces': [
    3,
    inApp((window, { other, text }) => window.write(other, `${text} ${badWord}`)),
  ],
  speaks: [3, inApp((window) => window.speak())],
  'sends again': [2, inApp((window) => window.sendAgain())],
  'begins a text': [3, inApp((window, { text }) => window.inChat(({ draft }) => draft.onDraftChanged(text)))],
  'scrolls up': [3, inApp((window) => window.inChat(({ messages }) => messages.loadMoreHistory()))],
  deletes: [
    2,
    inList((actions, item, { phone, other }) => {
      // Nobody does while their message is on its way.
      if (!item.conversation.lastMessage?.messageUId) return undefined
      phone.deleted.set(other, item.lastMessageText)
      return actions.delete(item)
    }),
  ],
  pins: [2, inList((actions, item) => actions.togglePinned(item))],
  mutes: [2, inList((actions, item) => actions.toggleMuted(item))],

  'is written to': [
    3,
    fromOutside((im, { phone, other, text }) => im.send(other, phone.userId, { messageType: 'text', text })),
  ],
  'is written to a lot': [
    1,
    fromOutside((im, { phone, other, text }) => {
      for (let at = 1; at <= 45; at++)
        im.send(other, phone.userId, { messageType: 'text', text: `${text}.${at}` })
    }),
  ],
  'is blocked': [
    1,
    fromOutside((_, { phone, other }, blacklist) => blacklist.set(other, phone.userId, true)),
  ],
  'is let in again': [
    2,
    fromOutside((_, { phone, other }, blacklist) => blacklist.set(other, phone.userId, false)),
  ],
} satisfies Acts<ChatDoing>
