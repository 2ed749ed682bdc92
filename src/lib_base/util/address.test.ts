import { expect, test } from 'vitest'
import { loggableAddress } from './address'

test('an address in a log line carries no values', () => {
  const cases = {
    'https://a.cn/files/x.png?token=secret&Expires=1#/me?t=secret': 'https://a.cn/files/x.png?token&Expires',
    '/api/v1/orders?id=7': '/api/v1/orders?id',
    'https://me:secret@a.cn:81/x': 'https://a.cn:81/x',
    'veltrano://wallet?code=secret': 'veltrano://wallet?code',
    'data:text/plain;base64,c2VjcmV0': 'data:…',
    'tel:13800000000': 'tel:…',
    '': '',
  }
  for (const [address, shown] of Object.entries(cases)) expect(loggableAddress(address)).toBe(shown)
})
