import { expect, test, vi } from 'vitest'
import type { DeviceHost } from '../../platform/device/device_host'
import { KitError } from '../../platform/kit/kit'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { Device } from './device'
import { DeviceIdService } from './device_id_service'
import { DeviceProfileService } from './device_profile_service'

const absent = async () => undefined
const hostOf = (known: Partial<DeviceHost> = {}): DeviceHost => ({
  getAndroidId: absent,
  getOaid: absent,
  getInstallChannel: absent,
  getPkgDate: absent,
  setPrivacyConsentAccepted: absent,
  getDeviceInfo: async () => ({}),
  getPackageInfo: async () => ({ appName: ' ', packageName: 'p', version: '1', buildNumber: '2' }),
  ...known,
})

test('the device id stays the same for the life of the installation', async () => {
  const preferences = memoryPreferences()
  const identify = (androidId?: string) => {
    const profiles = new DeviceProfileService(hostOf({ getAndroidId: async () => androidId }))
    return new DeviceIdService(profiles, preferences).getDeviceIdentity()
  }
  const created = await identify()
  expect(created).toMatchObject({
    deviceId: expect.stringMatching(/^dvc_[0-9a-f]{64}$/),
    idType: 'androidId',
  })
  expect(preferences.get('lib_base_installation_seed_v1')).toMatch(
    /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/,
  )
  expect((await identify()).deviceId).toBe(created.deviceId)
  const hash = 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad'
  expect(await identify(' abc ')).toMatchObject({ deviceId: created.deviceId, androidIdHash: hash })

  // A type that isn't written exactly so counts as none; the id is made again from the same source.
  preferences.set('lib_base_device_id_type_v2', 'android_id')
  const fromAndroidId = await identify('abc')
  expect(fromAndroidId.deviceId).not.toBe(created.deviceId)
  preferences.set('lib_base_device_id_type_v2', 'android_id')
  expect((await identify('abc')).deviceId).toBe(fromAndroidId.deviceId)
})

test('first calls that overlap make one identity', async () => {
  const service = new DeviceIdService(new DeviceProfileService(hostOf()), memoryPreferences())
  const [one, other] = await Promise.all([service.getDeviceIdentity(), service.getDeviceIdentity()])
  expect(one).toEqual(other)
})

test('the host is asked once, also for what it does not know', async () => {
  const getInstallChannel = vi.fn(async () => '  ')
  const getPkgDate = vi.fn().mockRejectedValueOnce(new Error('broken'))
  const profiles = new DeviceProfileService(hostOf({ getInstallChannel, getPkgDate }))
  expect(await Promise.all([profiles.getInstallChannel(), profiles.getInstallChannel()])).toEqual([
    undefined,
    undefined,
  ])
  await expect(profiles.getPkgDate()).rejects.toThrow('broken')
  const refusing = hostOf({ getAndroidId: () => Promise.reject(new KitError('1', 'not allowed')) })
  expect(await new DeviceProfileService(refusing).getAndroidId()).toBeUndefined()
  expect([await profiles.getPkgDate(), await profiles.getInstallChannel()]).toEqual([undefined, undefined])
  expect([getInstallChannel.mock.calls, getPkgDate.mock.calls]).toEqual([[[]], [[]]])
})

test('the advertising id is known after consent, which is told until it succeeds', async () => {
  const setPrivacyConsentAccepted = vi.fn(absent).mockRejectedValueOnce(new Error('not now'))
  const host = hostOf({ setPrivacyConsentAccepted, getOaid: async () => ' o1 ' })
  const profiles = new DeviceProfileService(host)
  await expect(profiles.warmUpOaidAfterPrivacyConsent()).rejects.toThrow('not now')
  expect(profiles.collectProfile().oaid).toBeUndefined()
  await profiles.warmUpOaidAfterPrivacyConsent()
  await profiles.warmUpOaidAfterPrivacyConsent()
  expect(setPrivacyConsentAccepted).toHaveBeenCalledTimes(2)
  expect(profiles.collectProfile('h')).toEqual({ oaid: 'o1', androidIdHash: 'h' })
  // The id has the profile also for an installation without an Android id.
  const service = new DeviceIdService(profiles, memoryPreferences())
  const created = await service.getDeviceIdentity()
  expect(await service.getDeviceIdentity()).toEqual({
    ...created,
    oaid: 'o1',
    androidIdHash: undefined,
  })
})

test('device values have defaults before they are loaded', async () => {
  expect([Device.appName, Device.model, Device.androidSdkInt, Device.getAppVersion]).toEqual([
    '应用',
    'unknown',
    -1,
    '',
  ])
  await Device.initPackageInfo(hostOf())
  expect([Device.appName, Device.getPackageName, Device.getVersionCode]).toEqual(['应用', 'p', '2'])
})
