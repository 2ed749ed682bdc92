import { expect, test } from 'vitest'
import { memoryFileStore, normalizePath } from './file_store'

test('a path has one form, and none leads upwards', () => {
  expect(normalizePath('a//b/./c.txt')).toBe('/a/b/c.txt')
  for (const path of ['/a/../b', '..', '', '/']) expect(() => normalizePath(path), path).toThrow()
})

test('the store in memory does what the one on the device does', async () => {
  const files = memoryFileStore(() => 7)
  await files.append('log/a', '余')
  await files.append('/log/a', 'b')
  await files.write('/logs', 'x')
  expect(await (await files.read('/log/a'))?.text()).toBe('余b')
  expect(await files.list('/log')).toEqual([{ path: '/log/a', size: 4, modifiedAt: 7 }])
  await files.delete('/log/a')
  expect(await files.read('/log/a')).toBeUndefined()
})
