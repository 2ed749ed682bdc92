/*
 * Sends one overlong text to each place that takes one, and expects that place's own refusal in
 * words.
 */
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Posts } from '../posts/posts'
import { Rooms } from '../rooms/rooms'
import { Stays } from '../rooms/stays'

const backEnd = useBackEnd()

test('a text that would stand still every phone that shows it is refused everywhere, in words', async () => {
  const { sandbox } = backEnd
  const accounts = sandbox.service(Accounts)
  const account = accounts.create({ nickname: '小安', realNameStatus: true })
  const as = account.userId
  const roomId = sandbox.service(Rooms).all()[0]!.id
  sandbox.service(Stays).join(roomId, accounts.signIn(account, 'phone'))
  const postId = sandbox.service(Posts).all()[0]!.id
  // Both are complete, so that in the spreads below only the overlong field is wrong.
  const profile = { photoUrls: ['/media/avatars/1.webp'], birthDate: '2000-01-01', nickname: '小安' }
  const room = { name: '夜谈', coverUrl: '/media/rooms/1.webp', themeId: 'night' }

  // One letter under 30,000 combining accents: a reader sees a single character, while `length` is
  // 30,001. A limit that counted visible characters would let it through.
  const text = `a${'\u0301'.repeat(30_000)}`
  // The last entry doubles the text to 60,002 UTF-16 units, about 120,000 bytes in UTF-8, and
  // meets the limit on the whole request instead of the one on feedback.
  const ways: readonly (readonly [path: string, body: object, refusal: string])[] = [
    ['dynamics', { content: text }, '动态正文最多140字'],
    [`dynamics/${postId}/comments`, { content: text }, '评论最多140字'],
    ['users/update-basic-info', { nickname: text }, '昵称最多12个字'],
    ['users/edit-profile', { ...profile, introduction: text }, '个人简介最多200字'],
    ['live-rooms/mine', { ...room, name: text }, '房间名称最多20字'],
    ['live-rooms/mine', { ...room, announcement: text }, '房间公告最多250字'],
    [`live-rooms/${roomId}/messages`, { content: text }, '消息内容不正确'],
    ['feedbacks', { content: text }, '反馈内容最多140字'],
    ['feedbacks', { content: text.repeat(2) }, '请求内容过大'],
  ]
  for (const [path, body, refusal] of ways) {
    expect((await backEnd.call('POST', `/api/v1/${path}`, { as, body })).msg, path).toBe(refusal)
  }
})
