import { signal } from '@preact/signals'
import { expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { toasts } from '../../lib_base/testing/toasts'
import { EventStream } from '../../lib_base/util/event_stream'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import { ImChatMessageVm } from '../../model/im/im_view_models'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import { studio } from '../common/voice/fake_studio'
import { ChatVoicePlayer } from './chat_voice_player'
import { ChatVoiceRecording } from './chat_voice_recording'

const voice = (stableKey: string, fields: object = {}) =>
  new ImChatMessageVm({
    stableKey,
    messageType: 'voice',
    localPath: '',
    mediaUrl: `https://a.com/${stableKey}`,
    ...fields,
  } as ImChatMessageVm)

function playerIn({ clock, media }: ReturnType<typeof studio>) {
  const player = new ChatVoicePlayer({ targetUserId: 'ann' }, { clock, createMedia: () => media })
  return { player, playing: () => ['a', 'b'].filter((key) => player.isPlaying(key)).join() }
}

test('one voice message plays at a time, and the end of the one before changes nothing', async () => {
  const room = studio()
  const { player, playing } = playerIn(room)
  void player.toggle(voice('a', { localPath: 'file:///im/a.m4a', voiceDurationSeconds: 5 }))
  await room.clock.pass(3_000)
  void player.toggle(voice('b'))
  await room.clock.pass(4_000)
  expect([playing(), room.played]).toEqual(['b', ['/im/a.m4a', 'https://a.com/b']])
  room.soundEnds()
  await room.clock.pass(0)
  expect(playing()).toBe('')
})

test('a voice message rests when it is tapped again, when its time is over, and when it can’t be played', async () => {
  const room = studio()
  const { player, playing } = playerIn(room)
  void player.toggle(voice('a'))
  expect(playing()).toBe('a')
  await player.toggle(voice('a'))
  expect(playing()).toBe('')

  void player.toggle(voice('b', { voiceDurationSeconds: 5 }))
  await room.clock.pass(4_999)
  expect(playing()).toBe('b')
  await room.clock.pass(1)
  expect(playing()).toBe('')

  void player.toggle(voice('a'))
  room.soundFails()
  await room.clock.pass(0)
  await player.toggle(voice('b', { mediaUrl: ' ' }))
  expect([playing(), toasts]).toEqual(['', ['语音播放失败', '语音暂不可播放']])
})

test('a voice message whose file is gone from this device comes from the service', async () => {
  const room = studio()
  const { player, playing } = playerIn(room)
  void player.toggle(voice('a', { localPath: '/im/gone.m4a' }))
  room.soundFails()
  await room.clock.pass(0)
  expect([playing(), room.played, toasts]).toEqual(['a', ['/im/gone.m4a', 'https://a.com/a'], []])
  room.soundEnds()
})

function sheetIn(
  { clock, files, media }: ReturnType<typeof studio>,
  answer: 'granted' | 'denied' = 'granted',
) {
  const permission = { answer }
  const lifeCycles = new EventStream<AppLifeCycleState>()
  const isVisible = signal(true)
  const sheet = new ChatVoiceRecording({
    media,
    clock,
    route: {
      get isVisible() {
        return isVisible.value
      },
    },
    lifeCycle: { onChange: (listener) => lifeCycles.listen(listener) },
    files: { delete: async (path) => void files.delete(path) },
    permissions: { request: async () => permission.answer },
  })
  return { sheet, permission, lifeCycles, isVisible }
}

test.each([
  [700, undefined, ['语音消息过短，请重新录制']],
  [800, 800, []],
  [90_000, 60_000, []],
])('a recording of %i ms becomes a draft of %s', async (ms, draftMs, told) => {
  const room = studio()
  const { sheet } = sheetIn(room)
  await sheet.toggle()
  await room.clock.pass(ms)
  if (sheet.isRecording) await sheet.toggle()
  expect([sheet.draft?.durationMs, sheet.durationMs, toasts]).toEqual([draftMs, draftMs ?? 0, told])
  expect(room.files.size).toBe(draftMs === undefined ? 0 : 1)
})

test('a recording ends when the app goes into the background, and can be sent later', async () => {
  const room = studio()
  const { sheet, lifeCycles } = sheetIn(room)
  await sheet.toggle()
  await room.clock.pass(3_000)
  lifeCycles.emit('hidden')
  await room.clock.pass(10_000)
  expect([room.isMicrophoneOn(), sheet.draft?.durationMs]).toEqual([false, 3_000])
})

test('who leaves the app or gets a call while the microphone is switched on isn’t recorded', async () => {
  const room = studio()
  room.startMs = 500
  const { sheet, lifeCycles, isVisible } = sheetIn(room)
  void sheet.toggle()
  lifeCycles.emit('hidden')
  await room.clock.pass(1_000)
  expect(room.isMicrophoneOn()).toBe(false)
  lifeCycles.emit('resumed')

  void sheet.toggle()
  isVisible.value = false
  await room.clock.pass(500)
  expect(room.isMicrophoneOn()).toBe(false)
  await room.clock.pass(60_000)
  expect(toasts).toEqual(Array(2).fill('语音消息过短，请重新录制'))
})

test('the system’s question for the microphone may hide the app, and ends no recording', async () => {
  const room = studio()
  const { sheet, lifeCycles } = sheetIn(room)
  lifeCycles.emit('hidden')
  await sheet.toggle()
  await room.clock.pass(200)
  lifeCycles.emit('resumed')
  await room.clock.pass(1_800)
  await sheet.toggle()
  expect(sheet.draft?.durationMs).toBe(2_000)
})

test('a new recording takes the place of the draft, unless the microphone is refused', async () => {
  const room = studio()
  const { sheet, permission } = sheetIn(room)
  const record = async () => {
    await sheet.toggle()
    await room.clock.pass(1_000)
    await sheet.toggle()
  }
  await record()
  const first = sheet.draft
  permission.answer = 'denied'
  await record()
  expect([sheet.draft, room.files.size]).toEqual([first, 1])
  permission.answer = 'granted'
  await record()
  expect([sheet.draft === first, room.files.size]).toEqual([false, 1])
})

test('what was recorded stays while nothing can be sent, as when the line drops meanwhile', async () => {
  const room = studio()
  const { sheet } = sheetIn(room)
  await sheet.toggle()
  await room.clock.pass(2_000)
  await sheet.toggle()
  expect([sheet.take('聊天服务连接中'), toasts]).toEqual([undefined, ['聊天服务连接中']])
  expect(sheet.take()?.durationMs).toBe(2_000)
})

test('closing leaves no microphone on and no file, but for what was taken to be sent', async () => {
  const room = studio()
  room.startMs = 500
  const fault = vi.spyOn(logger, 'error')
  for (const leaveAfterMs of [100, 900, 2_000]) {
    const { sheet } = sheetIn(room)
    void sheet.toggle()
    void sheet.toggle()
    await room.clock.pass(leaveAfterMs)
    if (leaveAfterMs === 2_000) await sheet.toggle()
    sheet.close()
    await room.clock.pass(1_000)
    expect([room.isMicrophoneOn(), room.files.size]).toEqual([false, 0])
  }
  expect(fault).not.toHaveBeenCalled()
  const { sheet } = sheetIn(room)
  void sheet.toggle()
  await room.clock.pass(2_000)
  await sheet.toggle()
  const taken = sheet.take()
  sheet.close()
  await room.clock.pass(0)
  expect([...room.files]).toEqual([taken?.path])
})

test('when a call begins, what plays ends, and what was recorded until then is kept', async () => {
  const media = registry.put(MediaSessionCoordinator, new MediaSessionCoordinator())
  const room = studio()
  const { player, playing } = playerIn(room)
  const { sheet } = sheetIn(room)
  void player.toggle(voice('a'))
  await sheet.toggle()
  await room.clock.pass(2_000)
  media.claimCall('call')
  await room.clock.pass(0)
  expect([playing(), sheet.draft?.durationMs, room.isMicrophoneOn()]).toEqual(['', 2_000, false])
  registry.delete(MediaSessionCoordinator)
})
