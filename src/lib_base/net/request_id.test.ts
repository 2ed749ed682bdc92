/*
 * Pins the form of request ids and the hash of fixed texts.
 */
import { expect, test } from 'vitest'
import { ClientRequestIdUtil, fingerprint } from './request_id'

test('a request id names its prefix and its parts, and no two are alike', () => {
  expect(ClientRequestIdUtil.build([], 'VR Gift!')).toMatch(/^vr_gift_ztntfp_[a-z0-9]+$/)
  // The hashed text is "1|a": parts are trimmed and empty ones dropped. A prefix without usable
  // characters becomes "req".
  expect(ClientRequestIdUtil.build([' 1 ', undefined, 'a'], '***')).toMatch(/^req_4mv6tv_[a-z0-9]+$/)
  expect(fingerprint('page|pageSize')).toBe('gi7iv0')
  const frozen = { now: () => 1000 }
  expect(ClientRequestIdUtil.build([], 'x', frozen)).not.toBe(ClientRequestIdUtil.build([], 'x', frozen))
})
