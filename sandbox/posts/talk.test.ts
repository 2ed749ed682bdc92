import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Blacklist } from '../im/blacklist'
import { Posts } from './posts'

const backEnd = useBackEnd()
let [me, her, postId] = ['', '', '']
beforeAll(() => {
  ;[me = '', her = ''] = residentIds(backEnd.sandbox.service(Accounts))
  postId = backEnd.sandbox
    .service(Posts)
    .publish({ authorUserId: her, text: '今晚月色很好', imageUrls: [], skillId: '' }).id
})

const path = (rest = '') => `/api/v1/dynamics/${postId}${rest}`

test('a like counts once for each, and only who gave it sees it as theirs', () => {
  const like = (as: string, method: 'POST' | 'DELETE') => backEnd.ask(as, method, path('/like')).data
  like(me, 'POST')
  expect(like(me, 'POST')).toMatchObject({ liked: true, likeCount: 1 })
  expect(like(her, 'POST')).toMatchObject({ liked: true, likeCount: 2 })
  like(me, 'DELETE')
  expect(like(me, 'DELETE')).toMatchObject({ liked: false, likeCount: 1 })
  const seenBy = (as: string) => backEnd.ask(as, 'GET', path()).data.post
  expect([seenBy(me).liked, seenBy(her).liked]).toEqual([false, true])
})

test('an answer names whom it answers, and must stand below the same post', () => {
  const write = (as: string, content: string, parentCommentId?: string, at = path('/comments')) =>
    backEnd.ask(as, 'POST', at, { content, parentCommentId })
  const first = write(me, ' 真的 ').data
  const answer = write(her, '是吧', first.id).data
  expect(answer).toMatchObject({ parentCommentId: first.id, replyToUserId: me })
  const { items, hasMore, nextCursor } = backEnd.ask(me, 'GET', path('/comments?pageSize=1')).data
  expect([items[0].content, hasMore]).toEqual(['是吧', true])
  const rest = backEnd.ask(me, 'GET', path(`/comments?pageSize=1&cursor=${nextCursor}`)).data
  expect([rest.items[0].content, rest.hasMore]).toEqual(['真的', false])

  const [other] = backEnd.sandbox.service(Posts).all()
  expect(write(me, '哦', first.id, `/api/v1/dynamics/${other?.id}/comments`).code).toBe(404)
  expect([write(me, ' ').code, write(me, '长'.repeat(141)).code]).toEqual([400, 400])
})

test('who is blocked neither likes nor comments, and finds no posts of the other in the plaza', () => {
  const plaza = () => backEnd.ask(me, 'GET', '/api/v1/dynamics/recommend?pageSize=50').data.items
  const isThere = () => plaza().some((post: { id: string }) => post.id === postId)
  expect(isThere()).toBe(true)
  backEnd.sandbox.service(Blacklist).set(her, me, true)
  expect(isThere()).toBe(false)
  expect(backEnd.ask(me, 'POST', path('/like')).code).toBe(403)
  expect(backEnd.ask(me, 'POST', path('/comments'), { content: '在吗' }).code).toBe(403)
})
