/*
 * Checks what page controllers inherit from `BaseLogic`: the outcome of API calls, view states,
 * text fields, the busy dialog and the order of their life. Each test gets a new page over a fake
 * HTTP engine, whose answers are set per method and path. The navigator, in contrast, is shared,
 * so the dialog test first resets its routes.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { HttpError } from '../../platform/http/http_engine'
import { ApiClient } from '../net/api_client'
import { ApiRealNameAuthRequiredHandledException } from '../net/api_errors'
import { ApiResult } from '../net/api_result'
import { appNavigator } from '../routers/navigator'
import { FakeHttp } from '../testing/fake_http'
import { BaseLogic } from './base_logic'
import { TextController } from './text_controller'

/**
 * The base is abstract; an empty subclass is enough to create one.
 */
class Page extends BaseLogic {}

let http: FakeHttp
let api: ApiClient
let page: Page
beforeEach(() => {
  http = new FakeHttp()
  api = new ApiClient(http)
  page = new Page({ api })
})

test('a call ends in exactly one callback, with a code and a message', async () => {
  const outcomes: unknown[] = []
  const call = async (answer: () => unknown, onSuccess = (data: unknown) => void outcomes.push({ data })) => {
    http.on('PUT /a', answer)
    const onError = (code: number, message: string) => void outcomes.push([code, message])
    await page.requestRest((data) => data, 'put', onSuccess, '/a', {
      body: { x: 1 },
      query: { q: 2 },
      onError,
    })
    // Hands out what was recorded and empties the list, so each call is judged alone and a second
    // callback would show up as an extra entry.
    return outcomes.splice(0)
  }
  expect(await call(() => null)).toEqual([{ data: undefined }])
  expect(await call(() => new ApiResult(1))).toEqual([[1, '未知异常，请稍后重试']])
  expect(await call(() => Promise.reject(new HttpError('connectionError')))).toEqual([
    [1002, '网络异常，请检查网络后重试'],
  ])
  // `onSuccess` runs inside the `try` of `requestRest`, so its own exception also ends in
  // `onError`, with code 9999 and the exception's message.
  const broken = () => {
    throw new Error('订单已关闭')
  }
  expect(await call(() => 1, broken)).toEqual([[9999, '订单已关闭']])
})

test('what a session hook has dealt with reaches no callback', async () => {
  const onError = vi.fn()
  // `onError` is passed as the success callback too, so the last expectation covers both.
  const call = () => page.requestRest(String, 'get', onError, '/a', { onError })
  api.unauthorizedHandler = async () => 'consume'
  api.realNameAuthRequiredHandler = async () => 'consume'
  http.on('GET /a', () => new ApiResult(401))
  await call()
  http.on('GET /a', () => new ApiResult(1012))
  // The two hooks differ for the caller: a consumed 401 resolves quietly, while a consumed 1012
  // rejects, so code after the `await` doesn't run.
  await expect(call()).rejects.toBeInstanceOf(ApiRealNameAuthRequiredHandledException)
  expect(onError).not.toHaveBeenCalled()
})

test('a state replaces the one before it, its error included', () => {
  expect(page.isBusy).toBe(true)
  page.setError(-1, '加载失败')
  expect([page.isError, page.viewStateError]).toEqual([true, { code: -1, message: '加载失败' }])
  page.setIdle()
  expect([page.isIdle, page.viewStateError]).toEqual([true, undefined])
})

test('a text field changes only when there is something to change and the page is open', () => {
  const field = new TextController('a')
  expect([page.setTextControllerText(field, 'a'), page.setTextControllerText(field, 'b')]).toEqual([
    false,
    true,
  ])
  page.close()
  // After `close` the field keeps 'b', and false tells the caller that nothing was cleared.
  expect([page.clearTextController(field), field.text]).toEqual([false, 'b'])
})

test('one busy dialog shows at a time and closes itself, whatever lies above it', () => {
  void appNavigator.replaceAll('/')
  // Without a busy dialog this does nothing, so callers needn't check first.
  page.closePbDialog()
  page.showPbDialog('提交中')
  page.showPbDialog('提交中')
  const notice = appNavigator.show({ kind: 'dialog', view: () => null }).route
  // The page, one busy dialog and the notice: the second `showPbDialog` added nothing.
  expect(appNavigator.routes).toHaveLength(3)
  page.closePbDialog()
  expect(appNavigator.routes.map((route) => route.kind)).toEqual(['page', 'dialog'])
  expect(notice?.isOpen).toBe(true)

  page.showPbDialog('提交中')
  // The page owns its busy dialog, so closing the page takes the dialog along and leaves the
  // notice, which it doesn't own.
  page.close()
  expect(appNavigator.top).toBe(notice)
})

test('a shared page is ready once, and says goodbye while what it owns still works', () => {
  const told: string[] = []
  class Room extends BaseLogic {
    readonly sound = this.own({ close: () => told.push('sound ends') })
    protected override onReady = () => void told.push('ready')
    protected override onClose(): void {
      // Closing again from within `onClose` returns at once; otherwise the two would call each
      // other without end.
      this.close()
      told.push('leaves')
    }
  }
  const room = new Room()
  room.shown()
  room.shown()
  room.close()
  // A view that reports itself after the close must not start the page again.
  room.shown()
  expect(told).toEqual(['ready', 'leaves', 'sound ends'])
})
