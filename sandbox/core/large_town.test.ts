/*
 * Measures work by counting calls of `Table.get` rather than by time, for the same paths before
 * and after the town is filled.
 */
import { expect, test, vi } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { fillTown } from '../../tests/support/full_town'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Rooms } from '../rooms/rooms'
import { Table } from './table'

const backEnd = useBackEnd({ every: () => () => {} })

test('an answer takes no more work in a town ten times as large', () => {
  const { sandbox, ask } = backEnd
  const [, me = ''] = residentIds(sandbox.service(Accounts))
  const paths = [
    '/api/v1/home/hot-feed',
    '/api/v1/home/spotlight-companion',
    '/api/v1/dynamics/recommend',
    '/api/v1/live-rooms?pageSize=5',
    `/api/v1/live-rooms/${sandbox.service(Rooms).all()[0]?.id}`,
    '/api/v1/search/users?keyword=10012',
  ]
  const lookUps = vi.spyOn(Table.prototype, 'get')
  const lookUpsFor = (path: string) => {
    // This first request isn't counted, so work done only once doesn't blur the comparison.
    ask(me, 'GET', path)
    lookUps.mockClear()
    expect(ask(me, 'GET', path).code).toBe(0)
    return lookUps.mock.calls.length
  }
  const before = paths.map(lookUpsFor)
  fillTown(sandbox, 10)
  const after = paths.map(lookUpsFor)
  lookUps.mockRestore()
  // With 30 look-ups before, 59 pass and 60 fail; work that grew with the town would come near
  // 300.
  for (const [at, path] of paths.entries()) expect(after[at], path).toBeLessThan(2 * (before[at] ?? 0))
})
