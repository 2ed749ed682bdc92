import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { CompanionScoreResp } from '../../model/companion/companion_score_resp'
import { CompanionScoreLogic } from './companion_score_logic'

const route = 'GET /api/v1/companions/manage/score'
const skillOptions = [
  { companionSkillId: 'a', skillName: '看剧' },
  { companionSkillId: 'b', skillName: '赛道' },
]
const scoreOf = (id = '') => ({
  selectedCompanionSkillId: id,
  scoreDisplayText: `分数${id}`,
  skillOptions,
})

let http: FakeHttp
let logic: CompanionScoreLogic
const shown = () => [logic.score?.totalText, logic.selectedSkillName, logic.isRefreshing]
beforeEach(async () => {
  http = new FakeHttp().on(route, ({ query }) => scoreOf(query.companionSkillId))
  logic = new CompanionScoreLogic({ api: new ApiClient(http) })
})

test('the skill chosen last is the one that shows, in whatever order the answers come', async () => {
  await Promise.all([logic.refreshPage(), logic.refreshPage()])
  expect([shown(), http.requests.length]).toEqual([['分数', '全部技能', false], 1])

  const arrive = http.late(route, () => scoreOf('a'))
  const first = logic.selectSkill('a')
  expect(shown()).toEqual(['分数', '看剧', true])
  await settle()
  http.on(route, () => scoreOf('b'))
  await logic.selectSkill(' b ')
  arrive()
  await first
  expect(shown()).toEqual(['分数b', '赛道', false])
  await logic.selectSkill('b')
  expect(http.requests).toHaveLength(3)
})

test('a score that can’t be had leaves the one that shows, with its skill', async () => {
  http.on(route, () => new ApiResult(500, null, '忙'))
  await logic.refreshPage()
  expect([logic.state, logic.viewStateError?.message, toasts]).toEqual(['error', '综合评分加载失败', []])
  http.on(route, () => scoreOf('a'))
  await logic.refreshPage()
  http.on(route, () => new ApiResult(500, null, '忙'))
  await logic.selectSkill('b')
  expect([logic.state, ...shown(), toasts]).toEqual(['idle', '分数a', '看剧', false, ['忙']])
})

test('what the back end leaves out reads as nothing yet', () => {
  const score = CompanionScoreResp.fromJson({
    maxScore: ' 1000 ',
    totalScore: 'x',
    metrics: [
      { type: 'return_rate', level: 'Excellent' },
      { type: 'returnRate', displayValue: '--' },
      { type: 'AVG_RETURN_AMOUNT' },
      { type: 'RATE', displayValue: 12, level: 'x' },
    ],
  })
  expect(score).toMatchObject({ maxScore: 1000, periodDays: 30, totalText: '0' })
  expect(score.totalScore).toBeUndefined()
  expect(score.metrics.map(({ type, level, valueText }) => [type, level, valueText])).toEqual([
    ['returnRate', 'excellent', '0%'],
    ['returnRate', 'unknown', '0%'],
    ['avgReturnAmount', 'unknown', '0'],
    ['unknown', 'unknown', '12'],
  ])
})
