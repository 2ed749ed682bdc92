import { beforeEach, expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { CompanionInviteNoteLogic } from './companion_invite_note_logic'

const path = '/api/v1/companions/manage/invite-note'
let http: FakeHttp
let logic: CompanionInviteNoteLogic
beforeEach(async () => {
  http = new FakeHttp()
    .on(`GET ${path}`, () => ({ content: '你好', autoSendEnabled: '1' }))
    .on(`POST ${path}`, ({ body }) => ({ ...body, reviewStatus: 'PENDING' }))
  logic = new CompanionInviteNoteLogic({ api: new ApiClient(http) })
  await logic.loadConfig()
})
const shown = () => [logic.contentController.text, logic.autoSendEnabled, logic.config.reviewStatus]

test('text and switch are saved together, and show as they are stored', async () => {
  expect(shown()).toEqual(['你好', true, ''])
  logic.contentController.text = ` ${'好'.repeat(250)} `
  logic.autoSendEnabled = false
  await Promise.all([logic.save(), logic.save()])
  expect([shown(), http.requests.length]).toEqual([['好'.repeat(250), false, 'PENDING'], 2])
  expect(toasts).toEqual(['保存成功'])
})

test('what is typed and switched during a save stays', async () => {
  const arrive = http.late(`POST ${path}`, ({ body }) => body)
  const saving = logic.save()
  logic.contentController.text = '你好呀'
  logic.autoSendEnabled = false
  arrive()
  await saving
  expect(shown()).toEqual(['你好呀', false, ''])
})

test.each([
  ['  ', '请输入小纸条内容'],
  ['😀'.repeat(200), '小纸条内容最多250字'],
])('%s isn’t sent', async (text, reason) => {
  logic.contentController.text = text
  await logic.save()
  expect([toasts, http.requests.length]).toEqual([[reason], 1])
})

test('a save that fails keeps all for another try', async () => {
  http.on(`POST ${path}`, () => new ApiResult(500, null, '忙'))
  logic.contentController.text = '新的'
  await logic.save()
  expect([shown(), logic.isSaving, toasts]).toEqual([['新的', true, ''], false, ['忙']])
})
