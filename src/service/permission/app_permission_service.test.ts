/*
 * Runs the permission service against a scripted system and compares both its answer and what the
 * user saw, in order. `serviceOn` wires fakes for the adapter, the prompt, the settings dialog and
 * the toast, and these write into the shared `seen` list. The table covers the usual outcomes by
 * scenario; the tests after it cover other platforms, failures and the way to the settings. `seen`
 * and `user` are reset before each test, since the fakes reach them through the module.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import {
  type AppPermissionPlatformAdapter,
  type PermissionStatus,
  PermissionUnavailableError,
  type PhotoLibraryState,
  type SystemPermission,
} from '../../platform/permissions/app_permission_platform_adapter'
import type { AppPermissionScenario } from './app_permission_service'
import { PermissionHandlerAppPermissionService } from './permission_handler_app_permission_service'

/** What the system would say before and after its question; a single word stands for both. */
interface System {
  readonly camera?: readonly PermissionStatus[]
  readonly microphone?: readonly PermissionStatus[]
  readonly notification?: readonly PermissionStatus[]
  /**
   * Photos have states of their own, such as 'limited' and 'notDetermined', and are read through
   * separate adapter methods.
   */
  readonly photos?: readonly PhotoLibraryState[]
}

/** What the user got to see, in order. */
let seen: string[]
/**
 * The fake dialog reads it when it is called, so a test can change the user's mind between two
 * requests on the same service.
 */
const user = { goesToSettings: false }
beforeEach(() => {
  seen = []
  user.goesToSettings = false
})

/**
 * `parts.adapter` is spread over the fake adapter last, so a test can replace a single method and
 * keep the others.
 */
function serviceOn(system: System, parts: { platform?: 'other'; adapter?: object } = {}) {
  // Index 0 is the status before the question and -1 the one after. ['denied', 'granted'] gives
  // 'denied' and then 'granted'; ['denied'] gives 'denied' both times. A permission the test
  // doesn't mention is granted.
  const read = (permissions: readonly SystemPermission[], at: number) =>
    new Map(permissions.map((each) => [each, system[each]?.at(at) ?? 'granted']))
  const adapter: AppPermissionPlatformAdapter = {
    getStatuses: async (permissions) => read(permissions, 0),
    async request(permissions) {
      // Only the real question leaves a trace. Reading the status doesn't, so an empty `seen`
      // proves that the user wasn't bothered.
      seen.push('system asks')
      return read(permissions, -1)
    },
    getPhotoLibraryState: async () => system.photos?.at(0) ?? 'authorized',
    async requestPhotoLibrary() {
      seen.push('system asks')
      return system.photos?.at(-1) ?? 'authorized'
    },
    openSettings: async () => false,
    ...parts.adapter,
  }
  return new PermissionHandlerAppPermissionService({
    adapter,
    prompts: { show: ({ title }) => void seen.push(title), hide: () => void seen.push('hidden') },
    // Puts down the title of the settings dialog, so '请开启…权限' in an expected list means that the
    // dialog came up.
    offerSettings: async ({ title }) => {
      seen.push(title)
      return user.goesToSettings
    },
    platform: () => parts.platform ?? 'android',
    toast: (message) => void seen.push(message),
  })
}

/**
 * What a completed question leaves behind: the prompt is up before the system asks and gone before
 * any toast or dialog follows.
 */
const asked = (title: string) => [`${title}权限申请中`, 'system asks', 'hidden']

// Each row holds the test's name, the scenario, the system's statuses, the expected result and
// what the user sees. Where `callVideo` names only the microphone, the camera is granted by
// default, so one refusal is enough to fail the pair.
test.each<[string, AppPermissionScenario, System, string, readonly string[]]>([
  ['one that is granted asks nothing', 'callVideo', {}, 'granted', []],
  ['the user agrees', 'chatCameraCapture', { camera: ['denied', 'granted'] }, 'granted', asked('相机')],
  [
    'the user refuses',
    'chatVoiceRecord',
    { microphone: ['denied'] },
    'denied',
    [...asked('麦克风'), '未获得麦克风权限，暂时无法录制语音消息'],
  ],
  [
    'one of two is refused',
    'callVideo',
    { microphone: ['denied'] },
    'denied',
    [...asked('相机与麦克风'), '未获得相机或麦克风权限，暂时无法进行视频通话'],
  ],
  [
    'it can’t be asked for any more',
    'webViewCameraCapture',
    { camera: ['permanentlyDenied'] },
    'permanentlyDenied',
    ['请开启相机权限'],
  ],
  [
    'the refusal is for good',
    'liveRoomAudio',
    { microphone: ['denied', 'restricted'] },
    'permanentlyDenied',
    [...asked('麦克风'), '请开启麦克风权限'],
  ],
  [
    'refused notifications lead to the settings',
    'systemNotification',
    { notification: ['denied'] },
    'denied',
    [...asked('通知'), '请开启通知权限'],
  ],
  ['quiet notifications will do', 'systemNotification', { notification: ['provisional'] }, 'granted', []],
  [
    'a provisional microphone won’t',
    'callAudio',
    { microphone: ['provisional', 'granted'] },
    'granted',
    asked('麦克风'),
  ],
  ['some of the photos will do', 'dynamicMediaSelect', { photos: ['limited'] }, 'granted', []],
  [
    'no photos',
    'chatImageSelect',
    { photos: ['notDetermined', 'denied'] },
    'denied',
    [...asked('相册'), '未获得相册权限，暂时无法选择聊天图片'],
  ],
  [
    'photos are locked',
    'reportImageSelect',
    { photos: ['restricted'] },
    'permanentlyDenied',
    ['请开启相册权限'],
  ],
])('%s', async (_, scenario, system, result, shown) => {
  expect(await serviceOn(system).request(scenario)).toBe(result)
  expect(seen).toEqual(shown)
})

// On 'other' the permission list is emptied before the adapter is asked, so the denied camera
// never comes up. Photos don't take that path and are still refused.
test('a system without such permissions asks nothing, but for photos', async () => {
  const service = serviceOn({ camera: ['denied'], photos: ['denied'] }, { platform: 'other' })
  expect(await service.request('chatCameraCapture')).toBe('granted')
  expect(seen).toEqual([])
  expect(await service.request('chatImageSelect')).toBe('denied')
})

// The message of a `PermissionUnavailableError` reaches the user as it is; another error is
// replaced by a general text. 'system asks' is absent from the list because the rejecting
// `request` replaces the fake that writes it.
test.each([
  [new Error('broken'), '权限申请失败，请稍后重试'],
  [new PermissionUnavailableError('未找到可用的麦克风'), '未找到可用的麦克风'],
])('a failure is a refusal, and the explanation goes: %s', async (error, message) => {
  // A function, so that the rejected promise comes into being only when the service calls it and
  // is there to handle it.
  const request = () => Promise.reject(error)
  const service = serviceOn({ microphone: ['denied'] }, { adapter: { request } })
  expect(await service.request('callAudio')).toBe('denied')
  expect(seen).toEqual(['麦克风权限申请中', 'hidden', message])
})

// The same error as above ends differently here, because the scenario sets `goesOnWithoutDevice`:
// the result is 'granted' and no toast follows.
test('a computer without a camera gets to the face check, which says so', async () => {
  const request = () => Promise.reject(new PermissionUnavailableError('未找到可用的相机'))
  const service = serviceOn({ camera: ['denied'] }, { adapter: { request } })
  expect(await service.request('realPersonFaceAuthCamera')).toBe('granted')
  expect(seen).toEqual(['相机权限申请中', 'hidden'])
})

test('the settings open only for who wants them, and a phone that can’t open them says so', async () => {
  const openSettings = vi.fn(async () => false)
  const service = serviceOn({ camera: ['permanentlyDenied'] }, { adapter: { openSettings } })
  await service.request('chatCameraCapture')
  // The user turned the dialog down in the first request, so the adapter must not have been called
  // yet.
  expect(openSettings).not.toHaveBeenCalled()
  user.goesToSettings = true
  // Going to the settings doesn't change the result of the running request.
  expect(await service.request('chatCameraCapture')).toBe('permanentlyDenied')
  expect(seen.at(-1)).toBe('无法打开系统设置，请手动前往设置开启权限')

  const clock = new FakeClock()
  // The settings call never settles, so only the time limit can end it. The empty adapter will do
  // because nothing else on it is called.
  const stuck = new PermissionHandlerAppPermissionService({
    adapter: { ...({} as AppPermissionPlatformAdapter), openSettings: () => new Promise(() => {}) },
    clock,
  })
  // Not awaited yet: the promise can't finish before the clock has moved, and awaiting it here
  // would hang the test.
  const opened = stuck.openSettings()
  // As long as `settingsLimitMs` in the service; a change there has to be followed here.
  await clock.pass(2000)
  expect(await opened).toBe(false)
})
