/*
 * Runs the skill management logic against a fake back end and checks what shows while answers are
 * late, refused or lost. `beforeEach` gives a test its own `FakeHttp` and logic, with a GET that
 * answers the skills a, b and c. Tests then re-register a route with `on`, or hold an answer back
 * with `late` and release it by calling the function that this returns. Where that release falls
 * between the other calls is what matters, so the order of statements is part of what is tested.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { CompanionSkillManagementLogic } from './companion_skill_management_logic'

const manage = '/api/v1/companions/manage'
const busy = () => new ApiResult(500, null, '忙')
const skill = (id: string) => ({ id, visibilityStatus: 'ON_SHELF', contentReviewStatus: 'NONE' })
/**
 * One character of `ids` makes one skill, and the first is the primary one: 'abc' gives skills a,
 * b and c with primary a. `more` is spread last so that it can override a field.
 */
const overview = (ids: string, more: object = {}) => ({
  acceptOrderStatus: 'AVAILABLE',
  primaryCompanionSkillId: ids[0],
  skills: [...ids].map(skill),
  ...more,
})

let http: FakeHttp
let logic: CompanionSkillManagementLogic
beforeEach(() => {
  http = new FakeHttp().on(`GET ${manage}`, () => overview('abc'))
  logic = new CompanionSkillManagementLogic({ api: new ApiClient(http) })
})

const order = () => logic.overview?.skills.map(({ id }) => id).join('')
const shown = () => ({
  order: order(),
  primary: logic.overview?.primaryCompanionSkillId,
  accepts: logic.overview?.acceptOrderStatus,
  b: logic.overview?.skills.find(({ id }) => id === 'b')?.visibilityStatus,
})

test('what shows stays when it can’t be read again, and only who pulls is told', async () => {
  http.on(`GET ${manage}`, busy)
  await logic.loadInitial()
  expect([logic.state, logic.viewStateError?.message]).toEqual(['error', '忙'])
  http.on(`GET ${manage}`, () => overview('abc'))
  // The second call joins the load already under way, so together with the failed one above there
  // are 2 requests, not 3.
  await Promise.all([logic.loadInitial(), logic.refreshPage()])
  expect([logic.state, order(), http.requests.length]).toEqual(['idle', 'abc', 2])
  http.on(`GET ${manage}`, busy)
  // With an overview already loaded, this failure leaves the state idle and shows no toast, unlike
  // the first one.
  await logic.loadInitial()
  expect(toasts).toEqual([])
  expect(await logic.refreshPage()).toBe('fail')
  expect([logic.state, order(), toasts]).toEqual(['idle', 'abc', ['忙']])
})

test('a new order shows at once; a refusal takes back only that', async () => {
  await logic.loadInitial()
  const refuse = http.late(`POST ${manage}/skills/reorder`, busy)
  // Not awaited, because the answer is still held back. Taking a out of 'abc' leaves 'bc', and
  // index 2 of that is the end: 'bca'.
  const sorting = logic.reorderSkills(0, 2)
  expect(shown()).toMatchObject({ order: 'bca', primary: 'b' })
  // Ignored, since the first reorder is still being submitted.
  await logic.reorderSkills(0, 1)
  expect(order()).toBe('bca')

  http
    .on(`POST ${manage}/accept-order-status`, () => overview('abc', { acceptOrderStatus: 'UNAVAILABLE' }))
    .on(`POST ${manage}/skill-visibility`, () => ({ ...skill('b'), visibilityStatus: 'OFF_SHELF' }))
  await logic.toggleAcceptOrder(false)
  // The answer to the accept-order change replaced the whole overview, so the order is 'abc' again
  // and index 1 is b; in 'bca' it would be c.
  await logic.toggleSkillVisibility(logic.overview!.skills[1]!, false)
  refuse()
  await sorting
  expect(shown()).toEqual({ order: 'abc', primary: 'a', accepts: 'unavailable', b: 'offShelf' })
  expect(toasts).toEqual(['已暂停接单', '技能已隐藏', '忙'])

  // The back end answers with another order than the one sent, 'cba' for 'cab', to show that its
  // answer wins.
  http.on(`POST ${manage}/skills/reorder`, ({ body }) => {
    expect(body).toEqual({ companionSkillIds: ['c', 'a', 'b'] })
    return overview('cba')
  })
  await logic.reorderSkills(2, 0)
  expect(order()).toBe('cba')
})

test('a switch waits for its answer, and takes no second tap; others go on', async () => {
  await logic.loadInitial()
  const [a, b] = logic.overview!.skills
  const arrive = http.late(`POST ${manage}/skill-visibility`, busy)
  // The id is marked as submitting before the first await, so the second tap on a is dropped even
  // within the same tick: three taps, two POSTs.
  const taps = [a, a, b].map((item) => logic.toggleSkillVisibility(item!, false))
  expect([logic.isVisibilitySubmitting(' a '), logic.isVisibilitySubmitting('c')]).toEqual([true, false])
  arrive()
  await Promise.all(taps)
  expect(http.requests.filter(({ method }) => method === 'POST')).toHaveLength(2)
  expect([logic.visibilitySubmittingSkillIds.size, shown().b]).toEqual([0, 'onShelf'])
})

test('a change whose answer was lost shows as the back end has it', async () => {
  await logic.loadInitial()
  http
    .on(`POST ${manage}/accept-order-status`, () => {
      throw new TypeError('Failed to fetch')
    })
    .on(`GET ${manage}`, () => overview('abc', { acceptOrderStatus: 'UNAVAILABLE' }))
  await logic.toggleAcceptOrder(false)
  // The reload after a lost answer isn't awaited by `toggleAcceptOrder`, so the test has to poll
  // for its result.
  await vi.waitFor(() => expect(shown().accepts).toBe('unavailable'))
})

test('a look from before a change doesn’t undo it, and a closed page says nothing', async () => {
  await logic.loadInitial()
  const paused = () => overview('abc', { acceptOrderStatus: 'UNAVAILABLE' })
  // The held answer is the old overview. The change makes that look stale, so the logic asks again
  // and gets `paused`, which this handler has put in place by then.
  const arrive = http.late(`GET ${manage}`, () => {
    http.on(`GET ${manage}`, paused)
    return overview('abc')
  })
  const look = logic.loadInitial()
  http.on(`POST ${manage}/accept-order-status`, paused)
  await logic.toggleAcceptOrder(false)
  arrive()
  await look
  expect(shown().accepts).toBe('unavailable')

  toasts.length = 0
  const change = logic.toggleAcceptOrder(true)
  // Closes while the change is still being sent, so its answer finds the page gone and neither the
  // overview nor a toast follows.
  logic.close()
  await change
  expect(toasts).toEqual([])
})
