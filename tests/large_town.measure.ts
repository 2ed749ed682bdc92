import { test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { residentIds } from '../sandbox/accounts/people'
import { useBackEnd } from './support/back_end'
import { fillTown } from './support/full_town'

const paths = [
  '/api/v1/home/hot-feed',
  '/api/v1/skill-companions?skillId=canyon',
  '/api/v1/live-rooms',
  '/api/v1/home/spotlight-companion',
  '/api/v1/search/users?keyword=晚晚',
  '/api/v1/dynamics/recommend',
]

for (const times of [1, 10, 100]) {
  const backEnd = useBackEnd({ every: () => () => {} })

  test(`what an answer costs in a town ${times} times as large`, () => {
    const { sandbox, ask } = backEnd
    fillTown(sandbox, times)
    const [, me = ''] = residentIds(sandbox.service(Accounts))
    const repeat = (path: string, count: number) => {
      for (let turn = 0; turn < count; turn++) ask(me, 'GET', path)
    }
    for (const path of paths) {
      repeat(path, 20)
      const before = process.cpuUsage()
      repeat(path, 50)
      const { user, system } = process.cpuUsage(before)
      console.log(`${times} × ${path}: ${((user + system) / 50_000).toFixed(2)} ms of processor`)
    }
  })
}
