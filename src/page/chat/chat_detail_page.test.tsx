// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { chatTown, fromAnn } from '../../logic/chat/fake_chat_town'
import { chatDetailPage } from './chat_detail_page'

// The settings page covers the chat when the message arrives, so no read may be reported until the
// user returns, and then exactly one.
test('what comes while another page lies over the chat is read when the user is back', async () => {
  const { make, engine, clock } = await chatTown()
  const chat = make()
  void appNavigator.replaceAll('/chat/detail')
  const route = appNavigator.top!
  const root = document.createElement('div')
  chat.open()
  await act(() => render(<chatDetailPage.view logic={chat} route={route} />, root))
  await clock.pass(0)
  const reads = () => engine.countOf('clearUnreadCount')
  // Opening the chat may already have cleared the unread count, so the checks compare with this
  // number instead of zero.
  const before = reads()
  void appNavigator.push('/settings')
  await act(() => clock.pass(0))
  engine.receive(fromAnn({ sentTime: 1, messageUId: 'new' }))
  // Lets work that is already due run; without it the check could pass merely because nothing had
  // happened yet.
  await clock.pass(0)
  expect(reads()).toBe(before)
  await act(() => appNavigator.back())
  await clock.pass(0)
  expect(reads()).toBe(before + 1)
  render(null, root)
})
