import { expect, test } from 'vitest'
import { AppVersionCheckUpdateResult } from './app_version_check_update'

test.each([
  [1, true],
  [' True ', true],
  ['yes', false],
  [undefined, false],
])('an update is there when the reply says %j: %s', (hasUpdate, expected) => {
  expect(AppVersionCheckUpdateResult.fromJson({ hasUpdate }).hasUpdate).toBe(expected)
})

test('a size may come as a text or with a fraction; a reply of nonsense is no update', () => {
  for (const fileSize of ['2048', 2048.9]) {
    expect(AppVersionCheckUpdateResult.fromJson({ fileSize }).fileSize).toBe(2048)
  }
  expect(AppVersionCheckUpdateResult.fromJson('?').toJson()).toMatchObject({ hasUpdate: false, md5: '' })
})
