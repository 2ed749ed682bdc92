/*
 * Checks how the public configuration is read from JSON, and how the manager keeps it from one
 * start to the next. The reading tests call the static `fromJson` parsers directly. The manager
 * tests pass in a preferences store held in memory, so a second manager over the same store stands
 * for the next start of the app. The last test makes the store fail and expects a log entry
 * instead of an exception.
 */
import { expect, test, vi } from 'vitest'
import { logger } from '../lib_base/log/x_log'
import { memoryPreferences } from '../platform/preferences/preferences'
import { AppConfigManager } from './app_config_manager'
import { AppMediaPlaybackConfig, AppPublicConfig } from './app_public_config'

const key = 'veltrano_app_public_config_v1'

test('a value may come flat or inside its object, and the flat one wins even when it is empty', () => {
  // `fromJson` can be called detached from its class because it refers to the class by name and
  // doesn't use `this`.
  const read = AppPublicConfig.fromJson
  expect(read({ rongCloudAppKey: '', rongCloudConfig: { appKey: 'k' } }).rongCloudAppKey).toBe('')
  expect(read({ rongCloudAppKey: null, rongCloudConfig: { appKey: ' k ' } }).rongCloudAppKey).toBe('k')
  // A text where an object belongs reads as an object without keys, so the id comes out empty
  // instead of throwing.
  expect(read({ agoraConfig: 'x' }).hasAgoraConfig).toBe(false)
  expect(read({ agoraAppId: 12 }).agoraAppId).toBe('12')
})

test.each([
  [{ androidOrdinaryMp4RenderMode: 'Platform_View' }, 'platformView'],
  ['platform', 'platformView'],
  ['surface', 'textureView'],
  [undefined, 'textureView'],
])('the render mode of %o is %s', (json, mode) => {
  expect(AppMediaPlaybackConfig.fromJson(json).androidOrdinaryMp4RenderMode).toBe(mode)
})

test('gift limits keep their order, and what is unreadable has its default', () => {
  const limits = (giftRewardLimitConfig: unknown) =>
    AppPublicConfig.fromJson({ giftRewardLimitConfig }).giftRewardLimitConfig
  // 'no' can't be read as a truth, so `enabled` takes its default. The confirm amount of 1500 is
  // below the warn amount of 2000 and is raised to it. A limit of 0 counts as unset and becomes
  // 5000.
  expect(
    limits({ enabled: 'no', singleWarnDiamond: '2000', singleConfirmDiamond: 1500, singleLimitDiamond: 0 }),
  ).toMatchObject({
    enabled: true,
    singleWarnDiamond: 2000,
    singleConfirmDiamond: 2000,
    singleLimitDiamond: 5000,
    dailyLimitDiamond: 10000,
    singleWarnTip: '当前为大额打赏，请理性消费',
  })
  expect(limits({ enabled: 0 }).enabled).toBe(false)
  expect(limits({ singleLimitDiamond: 9e12 }).singleLimitDiamond).toBe(2 ** 31)
})

test('a fetched configuration serves at once and is there at the next start', async () => {
  const preferences = memoryPreferences()
  const manager = new AppConfigManager(preferences)
  expect(manager.cachedConfig).toBeUndefined()
  await manager.applyRemoteConfig(
    AppPublicConfig.fromJson({
      qqAppId: '123',
      giftRewardLimitConfig: { enabled: false, dailyLimitTip: 'x' },
    }),
  )
  // The constructor reads the store, so this manager sees only what the first one wrote.
  const next = new AppConfigManager(preferences).cachedConfig
  expect(next).toEqual(manager.cachedConfig)
  expect(next?.qqUniversalLink).toBe('http://localhost/qq_conn/123')
  expect(next?.wechatUniversalLink).toBe('http://localhost/ul/wechat/')
  // The filled-in link exists only in what `cachedConfig` returns; the store keeps the empty text
  // that was fetched.
  expect(JSON.parse(preferences.get(key) ?? '').qqUniversalLink).toBe('')
  await manager.applyRemoteConfig(AppPublicConfig.fromJson({}))
  expect(manager.cachedConfig?.qqUniversalLink).toBe('')
})

test('a broken cache or a full store is logged and stops nothing', async () => {
  const error = vi.spyOn(logger, 'error').mockImplementation(() => {})
  const broken = new AppConfigManager(memoryPreferences({ [key]: '{' }))
  expect(broken.cachedConfig).toBeUndefined()
  const full = {
    ...memoryPreferences(),
    set() {
      throw new Error('full')
    },
  }
  const manager = new AppConfigManager(full)
  await manager.applyRemoteConfig(AppPublicConfig.fromJson({ customerEmail: 'a@b.c' }))
  expect(manager.cachedConfig?.customerEmail).toBe('a@b.c')
  // The order is that of the steps above: the broken text fails in the constructor, the full store
  // later in `applyRemoteConfig`.
  expect(error.mock.calls.map(([message]) => message)).toEqual([
    '应用公开配置缓存解析失败',
    '应用公开配置缓存写入失败',
  ])
  error.mockRestore()
})
