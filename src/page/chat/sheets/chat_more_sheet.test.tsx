// @vitest-environment happy-dom
import { render } from 'preact'
import { expect, test } from 'vitest'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { ChatPeerActions } from '../../../logic/chat/chat_peer_actions'
import { createChatRoles } from '../../../logic/chat/chat_roles'
import { chatTown } from '../../../logic/chat/fake_chat_town'
import { blockChanges } from '../../../service/social/block_changes'
import { showChatMoreSheet } from './chat_more_sheet'

test.each([
  ['拉黑', false, 'block ann'],
  ['已拉黑（点击解除）', true, 'unblock ann'],
])('“%s” does so, whatever the chat has learned since', async (label, isBlocked, request) => {
  void appNavigator.replaceAll('/chat/detail')
  const town = await chatTown()
  town.info = { isBlocked }
  const requests: string[] = []
  const note = (name: string) => async (userId: string) => void requests.push(`${name} ${userId}`)
  const blacklist = { blockUser: note('block'), unblockUser: note('unblock') }
  const chat = await town.open(undefined, {
    createRoles: (chat) => ({
      ...createChatRoles(chat),
      actions: new ChatPeerActions(chat, () => blacklist),
    }),
  })
  const done = showChatMoreSheet(chat)
  blockChanges.emit({ userId: 'ann', isBlocked: !isBlocked })
  const route = appNavigator.top!
  const root = document.createElement('div')
  render(route.options.view?.(route), root)
  const button = [...root.querySelectorAll('button')].find(({ textContent }) => textContent === label)
  button?.click()
  await done
  expect(requests).toEqual([request])
})
