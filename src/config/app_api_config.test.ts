import { expect, test } from 'vitest'
import { Device } from '../lib_base/service/device'
import { browserDeviceHost } from '../platform/device/browser_device_host'
import { AppApiConfig } from './app_api_config'

test('ids reach the path and the query encoded, each builder trimming as its endpoint wants', () => {
  const paths = [
    [AppApiConfig.liveRoomJoinPath(' r 1 '), '/api/v1/live-rooms/r%201/join'],
    [AppApiConfig.liveRoomMicApplyCancelPath('r/1'), '/api/v1/live-rooms/r%2F1/mic/apply/cancel'],
    [AppApiConfig.dynamicLikePath(' 7'), '/api/v1/dynamics/%207/like'],
    [AppApiConfig.orderRefundRejectPath(' o ', ' r '), '/api/v1/service-orders/o/refunds/r/reject'],
    [AppApiConfig.orderReviewTagOptionsPath('  '), '/api/v1/service-orders/review-tag-options'],
    [AppApiConfig.orderReviewTagOptionsPath('a b'), '/api/v1/service-orders/review-tag-options?skillId=a+b'],
    [AppApiConfig.imChatInfoPath('u&1'), '/api/v1/im/chat-info?targetId=u%261&targetChannelType=PERSON'],
    [
      AppApiConfig.imSimpleInfoPath("!*'()~中"),
      '/api/v1/im/get-simple-info?targetId=%21%2A%27%28%29~%E4%B8%AD',
    ],
    [AppApiConfig.walletWithdrawAccountRefreshPath("!*'()"), "/api/v1/wallet/withdraw/account/refresh/!*'()"],
    [AppApiConfig.orderDetailPath('\uD83D'), '/api/v1/service-orders/%EF%BF%BD'],
  ]
  for (const [built, wanted] of paths) expect(built).toBe(wanted)
})

test('an id of dots stays inside its own path', () => {
  for (const id of ['.', '..']) {
    const url = AppApiConfig.resolveUri(AppApiConfig.orderCancelPath(id))
    expect(url.pathname).toBe(`/api/v1/service-orders/${'%252E'.repeat(id.length)}/cancel`)
  }
  expect(AppApiConfig.orderDetailPath('...')).toBe('/api/v1/service-orders/...')
})

test('addresses are made on the API origin', () => {
  expect(AppApiConfig.privacyPolicyPathForAppId('')).toBe('/privacyPolicy')
  expect(AppApiConfig.resolveUrl('privacyPolicy/x')).toBe('http://localhost/privacyPolicy/x')
  expect(AppApiConfig.resolveUrl('/privacyPolicy/x')).toBe('http://localhost/privacyPolicy/x')
  const domains = AppApiConfig.resolveWebAuthCookieDomainsForUrl
  expect(domains('http://LOCALHOST:8080/a')).toEqual(['localhost'])
  expect(domains(' https://Act.example.com/a ')).toEqual(['act.example.com', 'localhost'])
  expect(domains('no address')).toEqual(['localhost'])
})

test('the back end knows the app by its package name, or by the built-in id', async () => {
  expect(AppApiConfig.appConfigPath).toBe('/api/app/app-config/com.norv.veltrano')
  const info = { appName: '', packageName: ' com.other ', version: '', buildNumber: '' }
  await Device.initPackageInfo({ ...browserDeviceHost, getPackageInfo: async () => info })
  expect(AppApiConfig.userAgreementUrl).toBe('http://localhost/userAgreement/com.other')
})
