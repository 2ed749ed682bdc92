/*
 * Tests the invite note through the back end's routes, with a clock that moves forward when
 * aheadMs is raised. Both tests share one back end, its residents and that clock, so the second
 * starts from the messages and the time that the first leaves behind.
 */
import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Blacklist } from '../im/blacklist'
import { ImService } from '../im/im_service'

let aheadMs = 0
const backEnd = useBackEnd({ now: () => Date.now() + aheadMs })
let me = ''
let visitor = ''
let other = ''
beforeAll(() => {
  ;[me = '', visitor = '', other = ''] = residentIds(backEnd.sandbox.service(Accounts))
})

const path = '/api/v1/companions/manage/invite-note'
const save = (content: unknown, autoSendEnabled = true, as = me) =>
  backEnd.ask(as, 'POST', path, { content, autoSendEnabled })
/** What somebody has read from the companion after one more look at the space. */
function visit(userId: string): readonly unknown[] {
  expect(backEnd.ask(userId, 'GET', `/api/v1/users/${me}/space`).code).toBe(0)
  const messages = backEnd.sandbox.service(ImService).conversations.history(userId, me, 0, 9)
  return messages.filter(({ from }) => from === me).map(({ content }) => content.text)
}

test('who looks at a companion’s space gets their note, once a day, as soon as it has passed', () => {
  expect(backEnd.ask(me, 'GET', path).data).toMatchObject({ content: '', reviewStatus: '' })
  expect(save(' 今晚有空，来玩？ ').data).toMatchObject({
    content: '今晚有空，来玩？',
    reviewStatus: 'PENDING',
  })
  // The note is still PENDING at this moment, so nothing goes out.
  expect(visit(visitor)).toEqual([])
  aheadMs += 10_000
  expect(visit(me)).toEqual([])
  visit(visitor)
  // Two visits on the same day bring one message.
  expect(visit(visitor)).toEqual(['今晚有空，来玩？'])
  aheadMs += 86_400_000
  expect(visit(visitor)).toHaveLength(2)

  // Turning the note off needs no new review.
  expect(save('今晚有空，来玩？', false).data.reviewStatus).toBe('MANUAL_PASSED')
  expect(visit(other)).toEqual([])
  save('今晚有空，来玩？')
  const blacklist = backEnd.sandbox.service(Blacklist)
  blacklist.set(other, me, true)
  expect(visit(other)).toEqual([])
  blacklist.set(other, me, false)
  // The blocked visit didn't use up the day's note, because greet stores the day after canTalk has
  // agreed. So the note still arrives on the same day.
  expect(visit(other)).toHaveLength(1)
})

test('a refused note reaches nobody, and neither does an empty or an endless one', () => {
  save('请驳回')
  // Ten seconds let the review finish. The extra day makes the visitor due for a note again, so
  // its absence comes from the refusal and not from the daily limit.
  aheadMs += 10_000 + 86_400_000
  expect(backEnd.ask(me, 'GET', path).data.reviewStatus).toBe('MANUAL_REJECTED')
  expect(visit(visitor)).not.toContain('请驳回')
  // The blank and the missing content both end up as empty text, and 251 characters are one above
  // the limit.
  for (const content of [' ', undefined, '长'.repeat(251)]) expect(save(content).code).toBe(400)
  const player = backEnd.sandbox.service(Accounts).create({ nickname: '玩家' }).userId
  expect(save('你好', true, player).code).toBe(403)
})
