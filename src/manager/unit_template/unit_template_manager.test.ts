import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { UnitTemplateManager } from './unit_template_manager'

const path = '/api/v1/config/unit-template-options'

test('units are asked for once, and are there at the next start', async () => {
  const http = new FakeHttp().on(`GET ${path}`, () => [
    { id: 1, name: ' 小时 ', code: 'HOUR', sort: ' 3 ' },
    'x',
  ])
  const preferences = memoryPreferences()
  const units = new UnitTemplateManager(new ApiClient(http), preferences)
  await Promise.all([units.fetchIfNeeded(), units.refresh()])
  const later = new UnitTemplateManager(new ApiClient(http), preferences)
  const hour = { id: '1', name: '小时', code: 'HOUR', sort: 3 }
  expect((await later.fetchIfNeeded()).map((unit) => unit.toJson())).toEqual([hour])
  expect(http.requests).toHaveLength(1)
})

test.each([
  ['单位维护中', '单位维护中'],
  [' ', '单位模板加载失败'],
])('a refusal that says "%s" reads %s', async (msg, message) => {
  const http = new FakeHttp().on(`GET ${path}`, () => new ApiResult(500, null, msg))
  const units = new UnitTemplateManager(
    new ApiClient(http),
    memoryPreferences({ veltrano_unit_template_options_v1: '{' }),
  )
  await expect(units.fetchIfNeeded()).rejects.toThrow(message)
  expect(units.getAll()).toEqual([])
})
