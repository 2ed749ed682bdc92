/*
 * Sends reports and feedback as one resident about another, first wrong ones and then right ones,
 * and finally reads the desk page they end up on. The steps build on each other: the ids and the
 * number of cards depend on what was stored before.
 */
import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'

const backEnd = useBackEnd()
let [ann, bo] = ['', '']
beforeAll(() => {
  ;[ann = '', bo = ''] = residentIds(backEnd.sandbox.service(Accounts))
})

test('a report needs somebody, a reason and uploaded evidence; feedback needs words', async () => {
  const upload = { scene: 'REPORT_IMAGE', extension: 'png' }
  const { data } = await backEnd.call('POST', '/api/v1/uploads/presigned-url', { as: ann, body: upload })
  // Puts bytes at the address first, so that the picture counts as uploaded evidence.
  await fetch(data.uploadUrl, { method: 'PUT', body: 'bytes' })
  const evidence = [data.accessUrl]
  const report = {
    targetType: 'USER',
    targetId: bo,
    scene: 'USER_SPACE',
    reason: 'FALSE_PROFILE',
    evidenceImageUrls: evidence,
  }
  const send = (path: string, body: object) => backEnd.call('POST', `/api/v1/${path}`, { as: ann, body })
  // Each entry spoils one field of a report that is otherwise right. Six pictures are one over the
  // limit.
  for (const wrong of [
    { targetId: 'nobody' },
    { targetType: 'DYNAMIC_POST' },
    { reason: 'toString' },
    { evidenceImageUrls: [] },
    { evidenceImageUrls: ['http://evil.example/a.png'] },
    { evidenceImageUrls: Array(6).fill(data.accessUrl) },
  ])
    expect((await send('reports', { ...report, ...wrong })).code, JSON.stringify(wrong)).toBeGreaterThan(0)
  // Number one also shows that none of the refused reports used up a number.
  expect((await send('reports', report)).data).toMatchObject({ id: 'report-1' })
  // Sent again after a lost answer.
  expect((await send('reports', report)).data).toMatchObject({ id: 'report-1' })

  expect((await send('feedbacks', { content: ' ', imageUrls: evidence })).code).toBe(400)
  expect((await send('feedbacks', { content: '<b>好</b>', imageUrls: evidence })).data.id).toBe('feedback-1')
  const desk = await (await fetch(`http://localhost:${backEnd.sandbox.webPort}/desk/reports`)).text()
  // One report and one feedback make two cards: the repeated report added none, and the markup in
  // the feedback appears escaped.
  expect([desk.match(/class="card"/g)?.length, desk.includes('<b>好</b>')]).toEqual([2, false])
})
