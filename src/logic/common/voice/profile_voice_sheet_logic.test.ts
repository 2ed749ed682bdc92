import { beforeEach, expect, test } from 'vitest'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { toasts } from '../../../lib_base/testing/toasts'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import type { AppPermissionRequestResult } from '../../../service/permission/app_permission_service'
import { studio } from './fake_studio'
import { ProfileVoiceSheetLogic } from './profile_voice_sheet_logic'
import { VoiceIntroduction } from './voice_introduction'

beforeEach(() => {
  void appNavigator.replaceAll('/page')
})

function openSheet(draft?: ProfileVoiceDraft, room = studio()) {
  const permission = { asked: Promise.resolve<AppPermissionRequestResult>('granted') }
  const { route, result } = appNavigator.show({ kind: 'sheet', args: { draft, media: room.media } })
  const sheet = route!.own(
    new ProfileVoiceSheetLogic(route!, {
      clock: room.clock,
      files: { delete: async (path) => void room.files.delete(path) },
      lifeCycle: { onChange: () => () => {} },
      permissions: { request: () => permission.asked },
    }),
  )
  sheet.open()
  const record = async (ms: number) => {
    void sheet.hold()
    await room.clock.pass(ms)
    sheet.letGo()
    await room.clock.pass(0)
  }
  return { ...room, sheet, route: route!, result, record, permission }
}

test.each([
  [5_000, 5, false, ['语音介绍时长需为7-15秒']],
  [7_000, 7, true, []],
  [20_000, 15, true, ['已达到15秒上限，录制已自动结束']],
])('holding for %i ms gives a clip of %i seconds', async (ms, seconds, isAllowed, messages) => {
  const { sheet, record, route, isMicrophoneOn } = openSheet()
  await record(ms)
  expect([sheet.displaySeconds, sheet.canConfirm, toasts, isMicrophoneOn()]).toEqual([
    seconds,
    isAllowed,
    messages,
    false,
  ])
  route.close()
})

test('who lets go while the system still asks for the microphone isn’t recorded afterwards', async () => {
  const { sheet, clock, isMicrophoneOn, permission, record, route } = openSheet()
  let answer = (_: AppPermissionRequestResult) => {}
  permission.asked = new Promise((done) => (answer = done))
  await record(3_000)
  expect([sheet.isRecording, sheet.canConfirm]).toEqual([true, false])
  answer('granted')
  await clock.pass(1_000)
  expect([isMicrophoneOn(), sheet.isRecording]).toEqual([false, false])
  route.close()
})

test('a clip of unknown length is measured, and can’t be confirmed when that fails', async () => {
  const stored = ProfileVoiceDraft.remote('https://a.com/voice.m4a')
  for (const [lengthMs, seconds, canConfirm] of [
    [9_400, 9, true],
    [undefined, 0, false],
  ] as const) {
    const { sheet, clock, route } = openSheet(stored, Object.assign(studio(), { lengthMs }))
    expect(sheet.description).toBe('正在识别语音时长，请稍候')
    await clock.pass(0)
    expect([sheet.displaySeconds, sheet.canConfirm]).toEqual([seconds, canConfirm])
    route.close()
  }
})

test('the sheet deletes only recordings that it made and doesn’t hand over', async () => {
  const room = studio()
  room.files.add('/clips/mine.m4a')
  const mine = ProfileVoiceDraft.local('/clips/mine.m4a', 8_000)

  const cancelled = openSheet(mine, room)
  await cancelled.sheet.remove()
  expect([cancelled.sheet.canConfirm, toasts]).toEqual([true, ['语音介绍已删除']])
  await cancelled.record(8_000)
  expect(room.files.size).toBe(2)
  cancelled.sheet.cancel()
  expect(await cancelled.result).toEqual({ confirmed: false })
  expect([...room.files]).toEqual(['/clips/mine.m4a'])

  // The sheet closes while it records.
  const left = openSheet(undefined, room)
  void left.sheet.hold()
  await room.clock.pass(3_000)
  left.route.close()
  await room.clock.pass(0)
  expect([room.isMicrophoneOn(), [...room.files]]).toEqual([false, ['/clips/mine.m4a']])

  const confirmed = openSheet(undefined, room)
  await confirmed.record(8_000)
  confirmed.sheet.confirm()
  const result = await confirmed.result
  expect(result).toMatchObject({ confirmed: true, draft: { durationMs: 8_000 } })
  expect(room.files.size).toBe(2)
})

test('a clip plays until its end, a second tap, or the end of the sheet', async () => {
  const { sheet, clock, soundEnds, played, route } = openSheet(ProfileVoiceDraft.local('/clips/a.m4a', 8_000))
  void sheet.togglePlayback()
  expect(sheet.isPlaying).toBe(true)
  soundEnds()
  await clock.pass(0)
  expect(sheet.isPlaying).toBe(false)
  void sheet.togglePlayback()
  await sheet.togglePlayback()
  expect([sheet.isPlaying, played.length]).toEqual([false, 2])
  void sheet.togglePlayback()
  await clock.pass(8_000)
  expect(sheet.isPlaying).toBe(false)
  route.close()
})

test('a form’s voice deletes a recording when another takes its place, and the last one with the form', async () => {
  const { files, media } = studio()
  const deleted: string[] = []
  const voice = new VoiceIntroduction({
    createMedia: () => media,
    files: { delete: async (path) => void deleted.push(path) },
  })
  const first = ProfileVoiceDraft.local('/clips/1.m4a', 8_000)
  voice.apply(first)
  voice.apply(first.copyWith({ durationMs: 8_100 }))
  expect(deleted).toEqual([])
  voice.apply(undefined)
  expect([voice.draft, deleted]).toEqual([undefined, ['/clips/1.m4a']])
  voice.apply(ProfileVoiceDraft.remote('https://a.com/voice.m4a'))
  await expect(voice.measure()).rejects.toThrow('无法识别语音介绍时长，请重新录制')
  voice.apply(ProfileVoiceDraft.local('/clips/2.m4a', 8_000))
  voice.close()
  expect([deleted, files.size]).toEqual([['/clips/1.m4a', '/clips/2.m4a'], 0])
})
