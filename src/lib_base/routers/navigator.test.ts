/*
 * Checks the stack rules of `AppNavigator` without drawing anything: when a push resolves, what
 * counts as the same page, which dialogs go with which page, and how back, `backTo` and locks move
 * through the stack. Each test starts from `open()`, a fresh navigator with '/home' at the bottom,
 * and for the most part compares route names, bottom first, as one string. Unregistered names will
 * do, because a route keeps its name and nothing is loaded here.
 */
import { effect } from '@preact/signals'
import { expect, test } from 'vitest'
import type { BackStack } from '../../platform/history/back_stack'
import { settle } from '../testing/fake_clock'
import { AppNavigator } from './navigator'
import type { PageEntry } from './page_entry'
import type { Route } from './route'

function open() {
  const navigator = new AppNavigator()
  void navigator.push('/home')
  const dialog = (name: string, options: { page?: Route; dismissible?: boolean } = {}) =>
    navigator.show({ kind: 'dialog', view: () => name, name, ...options })
  const names = () => navigator.routes.map((route) => route.name).join(' ')
  return { navigator, dialog, names }
}

test('a push ends when its page is gone, however it went', async () => {
  const { navigator, names } = open()
  const ends: unknown[] = []
  const push = (path: string) => navigator.push(path).then((result) => ends.push([path, result]))
  push('/order?id=9')
  expect(navigator.top?.query).toEqual({ id: '9' })
  navigator.top?.close('paid')
  push('/room')
  push('/space')
  // '/order' is gone by now, so index 1 is '/room', closed from below '/space'.
  navigator.routes[1]?.close('left')
  void navigator.replaceAll('/auth')
  await settle()
  expect(ends).toEqual([
    ['/order?id=9', 'paid'],
    ['/room', 'left'],
    ['/space', undefined],
  ])
  expect(names()).toBe('/auth')
})

test('what is on top already isn’t opened again, the same page of something else is', () => {
  const { navigator, names } = open()
  // Resets the stack to the first page and pushes the second. If the push was taken for a repeat,
  // the names are still just `path`.
  const opensFrom = (path: string, first: unknown, second: unknown, page: string | PageEntry = path) => {
    void navigator.replaceAll(page, first)
    void navigator.push(page, second)
    return names() !== path
  }
  expect(opensFrom('/auth', undefined, undefined)).toBe(false)
  // Arguments are compared as JSON, where functions drop out, so two different callbacks make no
  // difference.
  expect(opensFrom('/order', { id: '9', onPaid: () => {} }, { id: '9', onPaid: () => {} })).toBe(false)
  expect(opensFrom('/order', { id: '9' }, { id: '10' })).toBe(true)
  const chat: PageEntry = {
    name: '/chat',
    load: async () => ({ view: () => null }),
    subjectOf: (args) => (args as { userId: string }).userId,
  }
  // `subjectOf` takes the place of the JSON comparison, so the extra nickname doesn't count.
  expect(opensFrom('/chat', { userId: 'ann', nickname: '安' }, { userId: 'ann' }, chat)).toBe(false)
  expect(opensFrom('/chat', { userId: 'ann' }, { userId: 'bo' }, chat)).toBe(true)
  // From the chat to the person's page, and back to the chat by its button there.
  void navigator.push('/space')
  // Bo's chat lies right below '/space' and names its subject, so this closes '/space' and opens
  // nothing. Ann's chat, pushed further down, isn't right below and opens anew.
  void navigator.push(chat, { userId: 'bo' })
  expect(names()).toBe('/chat /chat')
  void navigator.push('/space')
  void navigator.push(chat, { userId: 'ann' })
  expect(names()).toBe('/chat /chat /space /chat')
  void navigator.replaceAll('/order?id=9')
  void navigator.push('/order?id=10')
  void navigator.push('/order?id=10')
  expect(names()).toBe('/order /order')
  void navigator.push('/order?id=10', undefined, { allowDuplicates: true })
  expect(names()).toBe('/order /order /order')
})

test('dialogs go with their page, and what stands above stays', async () => {
  const { navigator, dialog, names } = open()
  void navigator.push('/order')
  const order = navigator.top!
  const asked = dialog('ask')
  void navigator.push('/space')
  dialog('menu')
  // Stands above the menu but belongs to the order page, so closing that page takes it along with
  // 'ask'.
  const late = dialog('late', { page: order })
  order.close()
  expect(names()).toBe('/home /space menu')
  expect(await Promise.all([asked.result, late.result])).toEqual([undefined, undefined])
  expect(dialog('too late', { page: order }).route).toBeUndefined()
  expect(new AppNavigator().show({ kind: 'dialog', view: () => '' }).route).toBeUndefined()
})

test('going back to a page leaves alone what has come on top meanwhile', () => {
  const { navigator, dialog, names } = open()
  for (const name of ['/steps', '/quiz', '/photo']) void navigator.push(name)
  const photo = navigator.top!
  dialog('busy')
  void navigator.push('/call')
  // The range ends at the photo: '/quiz' and '/photo' close, 'busy' goes with its page, and
  // '/call' above them stays.
  navigator.backTo('/steps', undefined, photo)
  expect(names()).toBe('/home /steps /call')
  // Too late: the page that wants to go back is gone.
  navigator.backTo('/home', undefined, photo)
  expect(names()).toBe('/home /steps /call')
  // There is no '/orders' below, so it opens in the place of `routes[1]`, which is '/steps'.
  navigator.backTo('/orders', undefined, navigator.routes[1])
  expect(names()).toBe('/home /orders /call')
  navigator.backTo('/home')
  expect(names()).toBe('/home')
  // The only page stays open even when closed directly.
  navigator.top?.close()
  expect(names()).toBe('/home')
})

test('the back key closes the top one, unless that has its own mind', () => {
  const { navigator, dialog, names } = open()
  const depths: number[] = []
  let press = () => {}
  const key: BackStack = {
    setDepth: (depth) => void depths.push(depth),
    onBack: (listener) => {
      press = listener
    },
  }
  navigator.useBackStack(key)
  void navigator.push('/room')
  const room = navigator.top!
  dialog('busy', { dismissible: false })
  press()
  expect(names()).toBe('/home /room busy')
  navigator.top?.close()
  let isPanelOpen = true
  // Uses up the first press to shut the panel, then returns false, so the second press closes the
  // room.
  room.interceptBack(() => {
    const wasOpen = isPanelOpen
    isPanelOpen = false
    return wasOpen
  })
  press()
  expect(names()).toBe('/home /room')
  press()
  press()
  expect(names()).toBe('/home')
  // The bottom page adds nothing: the room and the dialog make 2, and '/home' alone makes 0.
  expect([Math.max(...depths), depths.at(-1)]).toEqual([2, 0])
  // An interception on the first page adds 1, or the key would leave the app before the page is
  // asked.
  const release = navigator.top!.interceptBack(() => true)
  press()
  expect([names(), depths.at(-1)]).toEqual(['/home', 1])
  release()
  expect(depths.at(-1)).toBe(0)
})

test('a route knows whether it is on top and whether it can be seen', () => {
  const { navigator, dialog } = open()
  const home = navigator.top!
  const seen: string[] = []
  // Runs at once and again after each change, so `seen` is the whole history: a dialog puts the
  // page below but leaves it visible, while another page hides it.
  effect(() => void seen.push(`${home.isOnTop ? 'top' : 'below'} ${home.isVisible ? 'seen' : 'hidden'}`))
  const { route } = dialog('ask')
  void navigator.push('/room')
  navigator.top?.close()
  route?.close()
  expect(seen).toEqual(['top seen', 'below seen', 'below hidden', 'below seen', 'top seen'])
})

test('a locked page stays alone until it lets go or everything closes', () => {
  const { navigator, dialog, names } = open()
  let isLocked = true
  // `isLocked` is a function, so changing the variable later unlocks the route that is already
  // open.
  const lock: PageEntry = { name: '/lock', load: () => new Promise(() => {}), isLocked: () => isLocked }
  void navigator.push(lock)
  navigator.back()
  // The lock is checked before duplicates are, so `allowDuplicates` doesn't get past it.
  void navigator.push('/call', undefined, { allowDuplicates: true })
  void navigator.replace('/wallet')
  navigator.backTo('/orders')
  expect(names()).toBe('/home /lock')
  // A dialog may still open above a locked page, and back closes just the dialog.
  dialog('password')
  navigator.back()
  expect(names()).toBe('/home /lock')
  isLocked = false
  navigator.back()
  expect(names()).toBe('/home')
  isLocked = true
  void navigator.push(lock)
  // `replaceAll` doesn't ask for the lock, so it clears even a locked page.
  void navigator.replaceAll('/auth')
  expect(names()).toBe('/auth')
})
