import { beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import type { CompanionSpaceRouteArgs } from '../../model/companion_space/companion_space_route_args'
import { AppCompanionSpaceGateway } from '../../service/companion_space/companion_space_gateway'
import type { ProfileVoiceMediaService } from '../../service/media/voice/profile_voice_media_service'
import { blockChanges } from '../../service/social/block_changes'
import { CompanionSpaceLogic } from './companion_space_logic'
import { SpaceChoice } from './space_choice'

const { push } = noteOpenedPages()

const service = (id: string, more: object = {}) => ({ id, name: id, unitPrice: 10, sortOrder: 1, ...more })
const skill = (companionSkillId: string, serviceItems: object[], acceptOrderStatus = 'AVAILABLE') => ({
  companionSkillId,
  skillName: companionSkillId,
  acceptOrderStatus,
  serviceItems,
})
const canyon = skill('canyon', [service('c1'), service('c2', { sortOrder: 2 })])
const closed = skill('closed', [service('x1', { unitPrice: 1 })], 'UNAVAILABLE')
const spacePath = 'GET /api/v1/users/7/space'
const postsPath = 'GET /api/v1/dynamics/users/7'

let http = new FakeHttp()
beforeEach(() => {
  http = new FakeHttp()
  http.on(spacePath, () => ({ profile: { userId: '7' }, companion: { skills: [canyon, closed] } }))
  http.on(`${spacePath}/skills`, () => ({ companion: { skills: [canyon, closed] } }))
  http.on(postsPath, () => ({ items: [{ id: 'p1' }, { id: 'p2' }] }))
})

/** What is chosen on the page that was opened. */
let choice: SpaceChoice

async function start(
  args: Partial<CompanionSpaceRouteArgs> = {},
  signedIn = '1',
  createMedia?: () => ProfileVoiceMediaService,
): Promise<CompanionSpaceLogic> {
  const gateway = new AppCompanionSpaceGateway(new ApiClient(http))
  const logic = new CompanionSpaceLogic(
    { userId: '7', ...args },
    { gateway, users: { userId: signedIn }, createMedia },
  )
  logic.open()
  choice = new SpaceChoice(logic, args)
  await settle()
  return logic
}
const asked = (path: string) => http.requests.filter(({ url }) => url.split('?')[0]?.endsWith(path)).length
const postsOf = (logic: CompanionSpaceLogic) => logic.posts.list.items.map(({ id }) => id).join()

test('only the selected skill’s own services are ordered: a closed skill gives none, however cheap others are', async () => {
  const logic = await start({
    initialTab: 'skill',
    initialCompanionSkillId: 'canyon',
    initialServiceItemId: 'c2',
  })
  await logic.openOrderConfirm(choice)
  expect(push.mock.lastCall?.slice(0, 2)).toEqual([
    '/orders/confirm',
    expect.objectContaining({ companionSkillId: 'canyon', serviceItemId: 'c2', quantity: 1 }),
  ])
  choice.selectSkill('closed')
  await logic.openOrderConfirm(choice)
  expect([toasts.at(-1), push.mock.calls.length]).toEqual(['暂无可下单服务', 1])
  choice.selectSkill('canyon')
  expect(choice.selectedServiceItem?.id).toBe('c1')
})

test('each page of a space keeps what was chosen there, also while it is swiped; a tap on a skill chooses its default service', async () => {
  const logic = await start({ initialTab: 'skill', initialServiceItemId: 'c2' })
  const above = new SpaceChoice(logic, { initialCompanionSkillId: 'closed' })
  const shown = () => [above, choice].map(({ shownTab, selectedSkill }) => `${shownTab} ${selectedSkill?.id}`)
  expect(shown()).toEqual(['profile closed', 'skill canyon'])
  above.turnToSkill('canyon')
  choice.turnToSkill('closed')
  choice.turnToSkill('canyon')
  expect([above, choice].map(({ selectedServiceItem }) => selectedServiceItem?.id)).toEqual(['c1', 'c2'])
  choice.selectSkill('canyon')
  expect([choice.selectedServiceItem?.id, asked('/space')]).toEqual(['c1', 1])
})

test('who offers nothing has no skills to show', async () => {
  http.on(spacePath, () => ({}))
  http.on(`${spacePath}/skills`, () => ({}))
  await start({ initialTab: 'skill' })
  expect(choice.shownTab).toBe('profile')
})

test('posts and services that were loaded on their own outlast a refresh that comes without them', async () => {
  http.on(spacePath, () => ({ companion: { skills: [{ ...canyon, serviceItems: [] }] } }))
  const logic = await start({ selfView: true, initialTab: 'dynamics' })
  choice.selectTab('skill')
  await settle()
  push.mockResolvedValue(true)
  await logic.openProfileEdit()
  expect(asked('/space')).toBe(2)
  expect([postsOf(logic), choice.selectedServiceItem?.id]).toEqual(['p1,p2', 'c1'])
  choice.selectTab('dynamics')
  await settle()
  expect(asked('/dynamics/users/7')).toBe(1)
})

test('who comes back from the chat finds the space as it is now, also when they follow at once', async () => {
  http.on('POST /api/v1/social/follows/7', () => ({}))
  const logic = await start()
  const answer = (following: boolean) => () => ({
    social: { following },
    giftWall: { items: [{ count: 1 }] },
  })
  const arrive = http.late(spacePath, answer(false))
  const visit = logic.openChat()
  await settle()
  await logic.relation.follow()
  http.on(spacePath, answer(true))
  arrive()
  await visit
  expect([logic.relation.isFollowing, logic.space?.giftStats.length]).toEqual([true, 1])
})

test('posts that come with the space need no call of their own', async () => {
  http.on(spacePath, () => ({ dynamics: { items: [{ id: 'p9' }], nextCursor: 'next', hasMore: true } }))
  const logic = await start()
  choice.selectTab('dynamics')
  await settle()
  expect([postsOf(logic), asked('/dynamics/users/7')]).toEqual(['p9', 0])
  await logic.posts.list.loadMore()
  expect([postsOf(logic), http.requests.at(-1)?.url]).toEqual([
    'p9,p1,p2',
    expect.stringContaining('cursor=next'),
  ])
  // Who has read on keeps their place, although the space comes anew.
  await logic.openChat()
  expect([asked('/space'), postsOf(logic)]).toEqual([2, 'p9,p1,p2'])
})

test.each([
  ['none, but says that there are some', []],
  ['some, without a way to the others', [{ id: 'p1' }]],
])('a space that brings %s leaves the posts to their own call', async (_, items) => {
  http.on(spacePath, () => ({ dynamics: { items, hasMore: true } }))
  const logic = await start()
  choice.selectTab('dynamics')
  await settle()
  expect(postsOf(logic)).toBe('p1,p2')
})

test.each([
  ['the space comes', spacePath],
  ['they come', postsPath],
])('posts that were asked for on their own count, also when %s last', async (_, last) => {
  const answers: Readonly<Record<string, object>> = {
    [spacePath]: { dynamics: { items: [{ id: 'p1' }], nextCursor: 'next', hasMore: true } },
    [postsPath]: { items: [{ id: 'p1' }, { id: 'p2' }] },
  }
  http.on(spacePath, () => answers[spacePath])
  const arrive = http.late(last, () => answers[last])
  const logic = await start({ initialTab: 'dynamics' })
  arrive()
  await settle()
  expect(postsOf(logic)).toBe('p1,p2')
})

test('a like that was given on the post’s own page shows in the list', async () => {
  const logic = await start({ initialTab: 'dynamics' })
  push.mockResolvedValue({ postId: 'p2', liked: true, likeCount: 8 })
  await logic.posts.open('p2')
  expect(logic.posts.list.items.map(({ likeCount }) => likeCount)).toEqual([0, 8])
})

test('a post that was just published stands in the list', async () => {
  const logic = await start({ initialTab: 'dynamics' }, '7')
  http.on(postsPath, () => ({ items: [{ id: 'new' }, { id: 'p1' }] }))
  push.mockResolvedValue({ postId: 'new', feedVisible: false })
  await logic.posts.publish()
  expect(postsOf(logic)).toBe('new,p1')
})

test('only one’s own posts can be deleted', async () => {
  http.on('DELETE /api/v1/dynamics/p1', () => ({}))
  const visited = await start({ initialTab: 'dynamics' })
  await visited.posts.delete('p1')
  expect([postsOf(visited), http.requests.some(({ method }) => method === 'DELETE')]).toEqual([
    'p1,p2',
    false,
  ])
  const own = await start({ initialTab: 'dynamics' }, '7')
  await own.posts.delete('p1')
  expect([postsOf(own), toasts.at(-1)]).toEqual(['p2', '动态已删除'])
  // An earlier request has deleted the other post, and its answer was lost.
  http.on('DELETE /api/v1/dynamics/p2', () => new ApiResult(404, undefined, '动态不存在'))
  http.on(postsPath, () => ({ items: [] }))
  await own.posts.delete('p2')
  expect([postsOf(own), toasts.at(-1)]).toEqual(['', '动态不存在'])
})

test('who is blocked isn’t followed any more; a refusal changes nothing and says why', async () => {
  http.on('POST /api/v1/social/follows/7', () => ({}))
  http.on('POST /api/v1/social/blacklist/7', () => ({}))
  http.on('DELETE /api/v1/social/blacklist/7', () => new ApiResult(500, undefined, '服务正在休息'))
  const logic = await start()
  const { relation } = logic
  const followers = () => logic.space?.user.followerCount
  await relation.follow()
  expect([relation.isFollowing, followers()]).toEqual([true, 1])
  await relation.block()
  expect([relation.isFollowing, relation.isBlocked, followers()]).toEqual([false, true, 0])
  await relation.unblock()
  expect([relation.isBlocked, toasts.at(-1)]).toEqual([true, '服务正在休息'])
  // They are unblocked on another page, such as the chat above.
  blockChanges.emit({ userId: '7', isBlocked: false })
  expect(relation.isBlocked).toBe(false)
})

test('a voice shows that it plays, a second one takes its place, and it ends with a call or the page', async () => {
  const media = registry.put(MediaSessionCoordinator, new MediaSessionCoordinator())
  const stopPlayback = vi.fn(async () => {})
  const voice = {
    play: vi.fn(() => new Promise<void>(() => {})),
    stopPlayback,
    dispose: vi.fn(async () => {}),
  }
  const createMedia = () => voice as Partial<ProfileVoiceMediaService> as ProfileVoiceMediaService
  const logic = await start({}, '1', createMedia)
  await logic.playVoiceIntro(' ')
  expect(toasts.at(-1)).toEqual('语音暂不可播放')
  void logic.playVoiceIntro('/a.m4a')
  voice.play.mockRejectedValueOnce(new Error('声音文件已损坏'))
  await logic.playVoiceIntro('/b.m4a')
  expect([logic.voice.playing, toasts.at(-1)]).toEqual(['', '声音文件已损坏'])
  void logic.playVoiceIntro('/a.m4a')
  expect(logic.voice.playing).toBe('/a.m4a')
  media.claimCall('call')
  expect([logic.voice.playing, stopPlayback.mock.calls.length]).toEqual(['', 1])
  logic.close()
  expect(voice.dispose).toHaveBeenCalledOnce()
  registry.delete(MediaSessionCoordinator)
})
