import { expect, test } from 'vitest'
import { useBackEnd } from '../../../tests/support/back_end'

const backEnd = useBackEnd()
const save = (part: string, body: unknown) =>
  backEnd.call('PUT', `/api/sandbox/desk/${encodeURIComponent(part)}`, { body })

test('the desk publishes what the app can read, and says what it can’t', async () => {
  expect((await save('应用版本', { latestVersionCode: 7, latestVersionName: '7.0' })).code).toBe(0)
  expect((await save('横幅', { items: [] })).code).toBe(0)
  for (const [part, body, wrong] of [
    ['公开配置', { customerServiceUrl: 5 }, 'customerServiceUrl'],
    ['公开配置', { agoraConfig: { appId: null } }, 'agoraConfig.appId'],
    ['应用版本', { latestVersionCode: '8' }, 'latestVersionCode'],
    ['横幅', { items: [null] }, 'items[0]'],
    ['横幅', { items: {} }, 'items'],
    ['横幅', ['no object'], '内容'],
  ] as const) {
    expect(await save(part, body)).toMatchObject({ code: 400, msg: `${wrong} 的格式不正确` })
  }
  const { data } = await backEnd.call('POST', '/api/app/app-version/check-update', {
    body: { versionCode: 1 },
  })
  expect(data).toMatchObject({ hasUpdate: true, latestVersionName: '7.0' })
})
