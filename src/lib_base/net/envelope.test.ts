import { expect, test } from 'vitest'
import { mapEnvelope, readEnvelope } from './envelope'

const read = (status: number, body: string) => {
  const result = readEnvelope({ status, body, headers: new Headers() }, 'http://api.test/a?token=secret')
  return mapEnvelope(result, (data) => data)
}

test.each([
  ['a success', 200, '{"code":0,"msg":"ok","data":{"id":9007199254740993}}', 0, 'ok'],
  ['a success without data', 200, '{"code":0.0,"msg":null,"data":null}', 0, undefined],
  ['a code as text', 200, '{"code":"0","data":{}}', -1, '解析接口响应失败'],
  ['no code', 200, '{"msg":"m"}', -1, 'm'],
  ['a list', 200, '[1]', -1, '解析接口响应失败'],
  ['an empty body', 204, '', -1, '解析接口响应失败'],
  ['an empty refusal', 500, '', -1, '解析接口响应失败'],
  ['an expired login that is turned away without a word', 401, '', 401, 'Parse error(401,)'],
  ['a refusal', 500, '{"code":5001,"msg":"m","data":{"a":1}}', 5001, 'm'],
  ['a refusal with escapes', 400, '{"code":7,"msg":"\\u4f59\\u989d\\"不足\\""}', 7, '余额"不足"'],
  ['a refusal that was quoted once more', 400, `'{\\"code\\":7,\\"msg\\":\\"m\\"}'`, 7, 'm'],
  ['a refusal without envelope', 401, '{"error":"x"}', 401, 'Unknown error'],
  [
    'a refusal with a null message',
    500,
    '{"code":1,"msg":null}',
    500,
    'Parse error(500,{"code":1,"msg":null})',
  ],
  ['a page', 502, 'Bad\nGateway', 502, 'Parse error(502,Bad\nGateway)'],
])('%s becomes a result', (_, status, body, code, msg) => {
  expect(read(status, body)).toMatchObject({ code, msg })
})

test('data that the parser refuses makes the reply unreadable, and only data reaches the parser', () => {
  const result = readEnvelope({ status: 200, body: '{"code":0,"data":[]}', headers: new Headers() }, '')
  const refuse = () => {
    throw new TypeError('no map')
  }
  expect(mapEnvelope(result, refuse)).toMatchObject({ code: -1, msg: '解析业务响应失败', data: undefined })
  expect(read(200, '{"code":0,"data":null}').data).toBeUndefined()
})
