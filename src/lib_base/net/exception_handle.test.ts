import { expect, test } from 'vitest'
import { HttpError } from '../../platform/http/http_engine'
import { PlatformError } from '../../platform/platform_error'
import { ApiRealNameAuthRequiredHandledException, ApiUnauthorizedHandledException } from './api_errors'
import { ApiFailure } from './api_result'
import { ExceptionHandle, errorToastText, resolveErrorMessage } from './exception_handle'
import { NetError } from './net_error'

const codeOf = (error: unknown) => ExceptionHandle.handleException(error).code

test('errors are told apart by their kind, others by their text', () => {
  const fetchFailure = new TypeError('Failed to fetch')
  const codes: [unknown, number][] = [
    [new HttpError('connectionTimeout'), 1004],
    [new HttpError('sendTimeout'), 1005],
    [new HttpError('receiveTimeout'), 1006],
    [new HttpError('badResponse'), 1003],
    [new HttpError('cancel'), 1007],
    [new HttpError('connectionError', fetchFailure), 1002],
    [new HttpError('connectionError', new Error('connection timed out')), 1004],
    [new HttpError('unknown', fetchFailure), 9999],
    [new DOMException('', 'TimeoutError'), 1006],
    [new DOMException('', 'AbortError'), 1007],
    [new SyntaxError('Unexpected token'), 1001],
    [new Error('Connection refused'), 1002],
    ['Parse error(502,Bad Gateway)', 1001],
    [new NetError(5, 'x'), 5],
    [null, 9999],
  ]
  expect(codes.map(([error]) => codeOf(error))).toEqual(codes.map(([, code]) => code))
})

test('the user never reads what is meant for developers', () => {
  const shown: [unknown, string][] = [
    [new Error('余额不足\n请充值'), '余额不足\n请充值'],
    [new ApiFailure(7, '余额不足'), '余额不足'],
    [new ApiFailure(503, 'Unknown error'), '加载失败'],
    ['Exception: order closed', 'order closed'],
    ['Bad state: Bad state: 订单已关闭', '订单已关闭'],
    [new Error('Bad state: '), '加载失败'],
    [new TypeError('x is not a function'), '加载失败'],
    [new DOMException('Permission denied', 'NotAllowedError'), '加载失败'],
    [new PlatformError('cameraUnavailable', new Error('Permission denied')), '加载失败'],
    [{ code: 1 }, '加载失败'],
    ['a'.repeat(41), '加载失败'],
    ['two\nlines', '加载失败'],
    [undefined, '加载失败'],
    ['  ', '加载失败'],
  ]
  for (const [error, text] of shown) expect(resolveErrorMessage(error, '加载失败'), String(error)).toBe(text)
  for (const silent of [' ', 'Bad state: ', new Error('')]) expect(resolveErrorMessage(silent, '')).toBe('')
  expect(ExceptionHandle.resolveDisplayMessage('Bad state: x', { fallback: 'f' })).toBe('f')
  expect(ExceptionHandle.resolveDisplayMessage(undefined)).toBe('未知异常，请稍后重试')
})

test('a toast is silent for what a hook has dealt with', () => {
  expect(errorToastText(new ApiUnauthorizedHandledException(), 'x')).toBeUndefined()
  expect(errorToastText(new ApiRealNameAuthRequiredHandledException(), 'x')).toBeUndefined()
  expect(errorToastText(new Error('订单不存在'), 'x')).toBe('订单不存在')
})
