// @vitest-environment happy-dom
import { render } from 'preact'
import { afterEach, expect, test, vi } from 'vitest'
import { logger } from './log/x_log'
import { settle } from './testing/fake_clock'
import { handleError } from './x_app'

afterEach(() => void vi.restoreAllMocks())

test('every uncaught error is logged once, named by where it came from, and the app lives on', async () => {
  const lines = vi.spyOn(logger, 'error').mockImplementation(() => {})
  // Rejects on the first call only, so the first error also brings a log line about the callback
  // itself.
  const onError = vi.fn().mockRejectedValueOnce(new Error('no disk'))
  const [ofBody, ofView, ofTimer, ofPromise] = ['body', 'view', 'timer', 'promise'].map(
    (text) => new Error(text),
  )
  handleError(async () => {
    await settle()
    throw ofBody
  }, onError)
  await settle()
  await settle()

  const Broken = () => {
    throw ofView
  }
  // No component catches the error, so Preact tells its hook first and then lets it out of
  // `render`.
  expect(() => render(<Broken />, document.body)).toThrow('view')
  // `ofView` was reported during the render, so this second time adds nothing; nor does the event
  // without an error.
  for (const error of [ofView, ofTimer, null]) window.dispatchEvent(new ErrorEvent('error', { error }))
  window.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: ofPromise }))
  await settle()

  expect(onError.mock.calls).toEqual([
    [ofBody, 'zone'],
    [ofView, 'preact_framework'],
    [ofTimer, 'platform_dispatcher'],
    [ofPromise, 'zone'],
  ])
  // Five lines for four errors: the second one is about the callback that rejected.
  expect(lines.mock.calls.map(([message]) => message)).toEqual([
    'Zone 未捕获异常',
    '全局异常回调执行失败: source=zone',
    'Preact 框架异常',
    'Platform dispatcher 未捕获异常',
    'Zone 未捕获异常',
  ])
})
