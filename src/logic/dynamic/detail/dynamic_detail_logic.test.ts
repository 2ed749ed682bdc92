/*
 * Drives the logic of a post's page through the real API service on top of a scripted HTTP client,
 * so that requests, rollback and error texts are checked together. The open helper loads the post
 * with one comment and hands back what a test needs. A test then scripts further answers with on,
 * or holds one back with late to see the state in between.
 */
import { expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import { settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'
import { DynamicDetailLogic } from './dynamic_detail_logic'

const path = '/api/v1/dynamics/p1'
/**
 * Its message is what a failed comment shows in the toast; a refused like shows the logic's own
 * text instead.
 */
const refused = () => new ApiResult(500, undefined, '人太多了')

/**
 * Resolves once the first load has settled. Without a cursor the comments are c1 with more to
 * come; with cursor c2 they are c2 and the end.
 */
async function open({ liked = false, likeCount = 0, postId = 'p1' } = {}) {
  const http = new FakeHttp()
    .on(`GET ${path}`, () => ({ post: { id: 'p1', authorUserId: 'u1', liked, likeCount } }))
    .on(`GET ${path}/comments`, ({ query }) => ({
      items: [{ id: query.cursor ?? 'c1', content: '第一' }],
      hasMore: query.cursor === undefined,
      nextCursor: 'c2',
    }))
  const logic = new DynamicDetailLogic(postId, new DynamicPostApiService(new ApiClient(http)), {
    userId: 'me',
  })
  logic.open()
  await settle()
  const comments = () => logic.comments.list.items.map(({ id }) => id)
  return { http, logic, comments }
}

test('a like shows at once, and what the back end counts then holds', async () => {
  const { http, logic } = await open()
  // The answer waits for arrive, which leaves time to see the count go from 0 to 1 and a second
  // toggle be ignored.
  const arrive = http.late(`POST ${path}/like`, () => ({ liked: true, likeCount: 8 }))
  const liking = logic.toggleLike()
  expect(logic.post).toMatchObject({ liked: true, likeCount: 1 })
  await logic.toggleLike()
  // The post shows the like already, but nothing is handed back before the back end has confirmed
  // it.
  expect(logic.routeResult).toBeUndefined()
  arrive()
  await liking
  expect(logic.post).toMatchObject({ liked: true, likeCount: 8 })
  expect(logic.routeResult).toEqual({ postId: 'p1', liked: true, likeCount: 8 })

  // This brings flag and count back to the loaded false and 0, so there is no change left to
  // report.
  http.on(`DELETE ${path}/like`, () => ({ liked: false, likeCount: 0 }))
  await logic.toggleLike()
  expect(logic.routeResult).toBeUndefined()
})

test('a like that the back end refuses is taken back', async () => {
  const { http, logic } = await open({ liked: true })
  const arrive = http.late(`DELETE ${path}/like`, refused)
  const unliking = logic.toggleLike()
  // The post was loaded as liked with a count of 0; taking one away stops at 0.
  expect(logic.post).toMatchObject({ liked: false, likeCount: 0 })
  arrive()
  await unliking
  expect([logic.post?.liked, logic.isLiking, logic.routeResult]).toEqual([true, false, undefined])
  expect(toasts.at(-1)).toBe('操作失败，请稍后重试')
})

test('an answer comes first in the list and empties the field; one that fails stays there', async () => {
  const { http, logic, comments } = await open()
  const bodies: unknown[] = []
  http.on(`POST ${path}/comments`, refused)
  logic.comments.text.text = ' 真的 '
  logic.comments.replyTarget = logic.comments.list.items[0]
  await logic.comments.submit()
  expect(toasts.at(-1)).toBe('人太多了')
  // The blanks are still there: only what is sent gets trimmed, not the field.
  expect(logic.comments.text.text).toBe(' 真的 ')

  http.on(`POST ${path}/comments`, ({ body }) => {
    bodies.push(body)
    return { id: 'mine', content: '真的' }
  })
  // The reply target outlived the failure too, so this second try still answers c1.
  await logic.comments.submit()
  expect(bodies).toEqual([{ content: '真的', parentCommentId: 'c1' }])
  expect([comments(), logic.comments.text.text, logic.comments.replyTarget]).toEqual([
    ['mine', 'c1'],
    '',
    undefined,
  ])
  await logic.comments.submit()
  expect(toasts.at(-1)).toBe('请输入评论内容')
  await logic.comments.list.loadMore()
  expect([comments(), logic.comments.list.hasMore]).toEqual([['mine', 'c1', 'c2'], false])
})

test('a comment whose answer was lost isn’t written twice, also when that turns out later', async () => {
  const { http, logic, comments } = await open()
  const written = [{ id: 'c1', content: '第一' }]
  const list = () => ({ items: written })
  // The comment is written although the answer is a refusal, and from then on the list fails as
  // well, so the first submit can't find out what became of it.
  http.on(`POST ${path}/comments`, ({ body }) => {
    const createdAt = new Date().toISOString()
    written.unshift({ id: `mine${written.length}`, userId: 'me', createdAt, ...body } as never)
    http.on(`GET ${path}/comments`, refused)
    return refused()
  })
  logic.comments.text.text = '真的'
  await logic.comments.submit()
  expect([comments(), logic.comments.text.text]).toEqual([['c1'], '真的'])
  http.on(`GET ${path}/comments`, list)
  // With the list answering again, mine1 is found there and taken over without another post.
  await logic.comments.submit()
  expect([comments(), logic.comments.text.text]).toEqual([['mine1', 'c1'], ''])
  // The same words once more are another comment.
  logic.comments.text.text = '真的'
  await logic.comments.submit()
  // These are c1, mine1 and the one just posted.
  expect(written).toHaveLength(3)
})

test('the same words of an earlier day don’t stand for a comment that is lost', async () => {
  const http = new FakeHttp()
    .on(`GET ${path}`, () => ({ post: { id: 'p1' } }))
    .on(`GET ${path}/comments`, refused)
    .on(`POST ${path}/comments`, refused)
  const service = new DynamicPostApiService(new ApiClient(http))
  const logic = new DynamicDetailLogic('p1', service, { userId: 'me' })
  // The phone's clock is a day slow.
  const now = Date.now() + 86_400_000
  vi.spyOn(ApiClient.instance, 'serverNowUtc', 'get').mockReturnValue(now)
  logic.open()
  await settle()
  // An hour before the server's now, yet 23 hours ahead of the phone's: by the phone's clock this
  // comment would pass as new. As the first load of the list failed, its id isn't known either, so
  // the time alone rules it out.
  const createdAt = new Date(now - 3_600_000).toISOString()
  http.on(`GET ${path}/comments`, () => ({
    items: [{ id: 'old', userId: 'me', content: '真的', createdAt }],
  }))
  logic.comments.text.text = '真的'
  await logic.comments.submit()
  // The single toast belongs to the submit; the failed load of the comments shows none.
  expect([toasts, logic.comments.text.text]).toEqual([['人太多了'], '真的'])
  // The spy sits on the shared client and would otherwise reach into later tests.
  vi.restoreAllMocks()
})

test('a post shows without its comments, but they never without it', async () => {
  const { http, logic } = await open()
  http.on(`GET ${path}/comments`, refused)
  await logic.loadDetail()
  expect([logic.isIdle, logic.comments.list.errorMessage]).toEqual([true, '人太多了'])
  http.on(`GET ${path}`, () => new ApiResult(404, undefined, '动态已删除'))
  await logic.loadDetail()
  expect(logic.viewStateError?.message).toBe('动态已删除')
  // A blank id is trimmed to nothing and stopped before a request is made.
  expect((await open({ postId: ' ' })).logic.viewStateError?.message).toBe('动态ID不能为空')
})
