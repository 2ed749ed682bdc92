import { expect, test, vi } from 'vitest'
import { AppNavigator } from '../../lib_base/routers/navigator'
import { AppVideoPlayerSession } from '../../service/media/video/app_video_player_session'
import { VideoPlayerLogic } from './video_player_logic'

async function open(args: unknown) {
  const navigator = new AppNavigator()
  void navigator.replaceAll('/')
  void navigator.push('/common/video-player', args)
  const route = navigator.top!
  const createSession = vi.fn(
    (source) =>
      new AppVideoPlayerSession(source, () => {
        throw new Error('没有播放器')
      }),
  )
  const logic = new VideoPlayerLogic(route, { createSession })
  logic.open()
  await Promise.resolve()
  return { navigator, logic, createSession }
}

const args = { sourceType: 'file', sourcePath: ' /a.mp4 ', title: ' ', autoPlay: true, aspectRatio: 4 }

test('going back twice closes once, and a failure leaves the page usable', async () => {
  const { navigator, logic, createSession } = await open(args)
  expect(createSession).toHaveBeenCalledWith({ type: 'file', path: '/a.mp4' })
  expect([logic.title, logic.aspectRatio]).toEqual(['视频预览', 2.4])
  await vi.waitFor(() => expect(logic.session?.state.hasError).toBe(true))

  navigator.back()
  logic.leave()
  expect(logic.isClosing).toBe(true)
  expect(navigator.routes.map((route) => route.name)).toEqual(['/'])
})

test('arguments of another kind open the empty page', async () => {
  const { logic, createSession } = await open('video')
  expect(logic.session).toBeUndefined()
  expect(createSession).not.toHaveBeenCalled()
})
