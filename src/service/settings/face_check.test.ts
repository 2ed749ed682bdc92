/*
 * Checks the way from the kit's raw answer to the verdict, with a fake kit, clock and back end.
 * The first test goes through the gateway alone and fixes status, message and isRetryableInvalid
 * for each kind of answer. The second covers a kit that hangs, gives no device text or is missing.
 * The last runs the whole flow and records the requests, to show when the back end is asked and
 * for which certifyId.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import type { AliyunFacePlugin } from '../../platform/face_check/aliyun_face_plugin'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import { AliyunFaceAuthPluginGateway } from './aliyun_face_auth_plugin_gateway'
import { RealPersonAuthApiService } from './real_person_auth_api_service'
import { RealPersonFaceAuthFlow } from './real_person_face_auth_flow'

/**
 * The blanks around phone are there on purpose: the last test expects the trimmed text in the
 * request. A test replaces just the kit methods it is about.
 */
const gatewayOf = (changes: Partial<AliyunFacePlugin>, clock = new FakeClock()) =>
  new AliyunFaceAuthPluginGateway(
    { init: async () => {}, getMetaInfos: async () => ' phone ', verify: async () => '', ...changes },
    clock,
  )
const expired = '当前认证会话已失效，请重新认证'
const cancelled = '你已取消本次认证，准备好后可再次开始'
const refused = '实人认证未通过，请重新认证'

// Some rows hang on the order of the rules: 1000 with an ended session is failed and not success,
// and a KitError whose text holds Z1008 gets the words for a cancel but stays failed.
test.each([
  ['{"code":"1000"}', 'success', '认证成功'],
  ['1003,用户取消', 'cancelled', cancelled],
  ['z1008', 'cancelled', cancelled],
  ['1000,会话已失效', 'failed', expired],
  ['net_response_invalid', 'failed', expired],
  ['{"code":2006,"retMessageSub":" "}', 'failed', refused],
  ['{"code":"2006","ret_message_sub":"光线太暗"}', 'failed', '光线太暗'],
  ['206', 'failed', '当前认证环境异常，请使用真机重新认证'],
  ['{"code":"9","message":"忙","reason":"x"}', 'failed', '忙'],
  ['{broken}', 'failed', '实人认证失败，请稍后重试'],
  [' ', 'failed', '实人认证结果为空，请稍后重试'],
  [new KitMissingError(), 'failed', '实人认证插件未正确集成，请稍后重试'],
  [new KitError('9', 'Z1008: quit'), 'failed', cancelled],
  [new KitError('206'), 'failed', '实人认证失败，请稍后重试'],
  [new KitError('x', 'response invalid'), 'failed', expired],
] as const)('the kit’s answer %s means %s', async (answer, status, message) => {
  // Texts are the kit's answers, and the error objects are thrown, so one table covers both
  // resultOfAnswer and resultOfError.
  const verify = async () => {
    if (typeof answer !== 'string') throw answer
    return answer
  }
  const result = await gatewayOf({ verify }).verify('id')
  // Among these rows, the flag is set exactly where the user reads that the session has ended.
  expect(result).toEqual({ status, message, isRetryableInvalid: message === expired })
})

test('a kit that never answers, or doesn’t know the phone, is told of in words', async () => {
  const clock = new FakeClock()
  const result = gatewayOf({ verify: () => new Promise(() => {}) }, clock).verify('id')
  // This is the gateway's whole limit. The fake kit never settles, so only the clock can end the
  // wait.
  await clock.pass(180_000)
  expect(await result).toMatchObject({ status: 'failed', message: '实人认证超时，请稍后重试' })
  const metaInfo = (getMetaInfos: AliyunFacePlugin['getMetaInfos']) =>
    gatewayOf({ getMetaInfos }).getMetaInfo()
  await expect(metaInfo(async () => undefined)).rejects.toThrow('阿里云实人认证设备信息获取失败，请稍后重试')
  const missing = () => Promise.reject(new KitMissingError())
  for (const attempt of [metaInfo(missing), gatewayOf({ init: missing }).init()])
    await expect(attempt).rejects.toThrow('阿里云实人认证插件未正确集成，请稍后重试')
})

test('only the back end says that a face is right', async () => {
  const sent: unknown[] = []
  const http = new FakeHttp()
    .on('POST /api/v1/real-person-auth/face/init', ({ body }) => {
      sent.push(body)
      return { certifyId: body.forceNewSession ? 'new' : '' }
    })
    .on('GET /api/v1/real-person-auth/face/result', ({ query }) => {
      sent.push(query)
      return { passed: query.certifyId === 'new' }
    })
  const service = new RealPersonAuthApiService(new ApiClient(http))
  const run = (answer: string, forceNewSession: boolean) =>
    new RealPersonFaceAuthFlow(
      service,
      gatewayOf({ verify: async ({ certifyId }) => (certifyId === '' ? '' : answer) }),
    ).start('old', forceNewSession)
  expect(await run('1000', true)).toMatchObject({ isSuccess: true })
  // The back end gives no certifyId here, so the flow falls back to old. The kit says 1000 both
  // times, yet this run fails because the back end says so.
  expect(await run('1000', false)).toMatchObject({ isSuccess: false })
  expect(sent).toEqual([
    { metaInfo: 'phone', forceNewSession: true },
    { certifyId: 'new' },
    { metaInfo: 'phone' },
    { certifyId: 'old' },
  ])
  expect(await run('1003', false)).toMatchObject({
    isSuccess: false,
    verdict: { certifyId: 'old', faceAuthStatus: 'none', message: cancelled },
  })
  // A refused face counts as failed, whereas the cancel above leaves the status at none.
  expect((await run('2006', false)).verdict.faceAuthStatus).toBe('failed')
  await settle()
  // The two runs with 1000 sent two requests each, the cancelled and the refused one only their
  // init: 2 + 2 + 1 + 1 = 6. Settling first gives a stray result request the time to show up.
  expect(sent.length).toBe(6)
})
