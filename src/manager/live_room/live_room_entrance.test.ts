/*
 * Drives the entrance with a real media coordinator, while the navigator's top page and its list
 * of routes are replaced by the objects below. What counts is which arguments reach the recorded
 * push, which toasts appear and which pages get closed. The page and the routes are shared by all
 * tests, so a test that changes them has to put them back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { appNavigator } from '../../lib_base/routers/navigator'
import type { Route } from '../../lib_base/routers/route'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import { LiveRoomRouteArgs, liveRoomControllerTag } from '../../model/live_room/live_room_route_args'
import { ActiveLiveRoom } from '../../service/live_room/active_live_room'
import { MediaSessionCoordinator } from '../media/media_session_coordinator'
import { LiveRoomEntrance } from './live_room_entrance'

const { push } = noteOpenedPages()
const page = { isOpen: true }
const routes: object[] = []

const room = (roomId: string, scope?: string) => new LiveRoomRouteArgs({ roomId }, scope)
const tag = liveRoomControllerTag('mine')
let media: MediaSessionCoordinator

/**
 * Each call gets an entrance of its own with a warm-up that ends at once, so no opening in
 * progress carries over from one call to the next.
 */
const open = (roomId: string) => new LiveRoomEntrance(async () => {}).open(room(roomId))
const opened = () => push.mock.calls.map(([, args]) => args as LiveRoomRouteArgs)

beforeEach(() => {
  vi.spyOn(appNavigator, 'top', 'get').mockReturnValue(page as Route)
  vi.spyOn(appNavigator, 'routes', 'get').mockReturnValue(routes as Route[])
  media = registry.put(MediaSessionCoordinator, new MediaSessionCoordinator())
})
afterEach(() => {
  registry.delete(ActiveLiveRoom, tag)
  registry.delete(MediaSessionCoordinator)
})

test('no room opens during a call', async () => {
  media.claimCall('c')
  await open('1')
  expect(toasts).toContain('当前正在通话中，请先结束通话')
  expect(opened()).toEqual([])
})

test('the room that one is in comes back; any other has to wait', async () => {
  media.claimLiveRoom('mine')
  const resumed = room('1', 'mine')
  registry.put(ActiveLiveRoom, { currentRoomId: '1', buildResumeRouteArgs: () => resumed }, tag)
  await open('1')
  // The resumed arguments are opened, not the ones passed in: they carry the scope 'mine', under
  // which the room is running.
  expect(opened()).toEqual([resumed])
  await open('2')
  expect(toasts).toContain('当前已在语音房中，请先退出房间')
  expect(opened()).toHaveLength(1)
})

test('what lies over the room’s own page goes when one wants to go there', async () => {
  media.claimLiveRoom('mine')
  const resumed = room('1', 'mine')
  registry.put(ActiveLiveRoom, { currentRoomId: '1', buildResumeRouteArgs: () => resumed }, tag)
  const closed = vi.fn()
  const above = ['chat', 'sheet'].map((name) => ({ close: () => closed(name) }))
  // The room lies at index 0, so only the pages from index 1 on are closed, and nothing is pushed.
  routes.push({ close: () => closed('room'), args: resumed }, ...above)
  await open('1')
  routes.length = 0
  expect([closed.mock.calls.flat(), opened()]).toEqual([['chat', 'sheet'], []])
})

test('a claim that a lost room left behind keeps nobody out', async () => {
  media.claimLiveRoom('lost')
  await open('1')
  expect(opened()).toEqual([expect.objectContaining({ roomId: '1' })])
  expect(media.currentClaim).toBeUndefined()
})

test('two quick taps open one room', async () => {
  const entrance = new LiveRoomEntrance(async () => {})
  // The first call marks itself as opening before it first waits, so the second returns at once.
  // The third comes after both are done and opens again, under a new scope: two pages in all.
  await Promise.all([entrance.open(room('1')), entrance.open(room('1'))])
  await entrance.open(room('1'))
  expect(opened()).toHaveLength(2)
  expect(opened()[0]?.routeScopeId).not.toBe(opened()[1]?.routeScopeId)
})

test('who goes back while the cover loads isn’t taken into the room', async () => {
  const leave = async () => {
    // The entrance took hold of this page object before the warm-up and looks at isOpen
    // afterwards, so the change made here cancels the opening.
    page.isOpen = false
  }
  await new LiveRoomEntrance(leave).open(room('1'), 'invitation')
  page.isOpen = true
  expect(opened()).toEqual([])
})
