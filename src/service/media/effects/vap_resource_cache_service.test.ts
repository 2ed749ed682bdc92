/*
 * Checks how effects are named, how prefetches for one effect are joined, and how files make room
 * for each other. The service tests use a host that does no more than count its calls, so a
 * repeated fetch shows as a higher number. The last test drives VapFiles over a store in memory
 * whose clock rises by one at each reading, which gives the files a fixed order in time.
 */
import { expect, test } from 'vitest'
import { EffectResource } from '../../../model/media/effect_resource'
import { memoryFileStore } from '../../../platform/files/file_store'
import { VapFiles } from '../../../platform/vap/vap_files'
import { VapResourceCacheService } from './vap_resource_cache_service'

const vap = (url: string, cacheKey = '') => new EffectResource({ url, format: 'vapMp4', cacheKey })

test('an effect keeps its name whatever its address is signed with', () => {
  const name = VapResourceCacheService.normalizedUrlIdentity
  expect(name(' https://cdn.test/a.mp4?sign=1#x ')).toBe('https://cdn.test/a.mp4')
  expect(name('https://me@cdn.test:8443/a%20b.mp4?x')).toBe('https://me@cdn.test:8443/a%20b.mp4')
  expect(name('file:///data/a%20b.mp4')).toBe('/data/a b.mp4')
  // "%.m" is no valid escape, so decoding throws and the whole address is kept, scheme included.
  expect(name('file:///data/50%.mp4')).toBe('file:///data/50%.mp4')
  expect(name('assets/vap/a.mp4?x')).toBe('assets/vap/a.mp4?x')
  expect(name(' ')).toBe('')
  expect(VapResourceCacheService.cacheIdentityFor(vap('https://cdn.test/a.mp4', ' rose '))).toBe('rose')
})

test('the same effect is fetched once, and again when asked later', async () => {
  let calls = 0
  const host = {
    prefetch: async () => ++calls > 0,
    isCached: async () => calls > 0,
  }
  const service = new VapResourceCacheService(async () => host)
  // The two differ in the signature alone and so share one cache key.
  const both = [vap('https://cdn.test/a.mp4?sign=1'), vap('https://cdn.test/a.mp4?sign=2')]
  expect(await Promise.all(both.map((effect) => service.prefetch(effect)))).toEqual([true, true])
  expect(calls).toBe(1)
  // The first flight has ended by now. The service keeps no answer of its own, so the host is
  // asked again.
  await service.prefetch(both[0]!)
  expect(calls).toBe(2)
  const others = [new EffectResource({ url: 'https://cdn.test/a.svga', format: 'svga' }), vap(' ')]
  for (const other of others) {
    expect([await service.prefetch(other), await service.isCached(other)]).toEqual([false, false])
  }
  expect(calls).toBe(2)
  const broken = new VapResourceCacheService(async () => Promise.reject(new Error('no host')))
  expect([await broken.prefetch(both[0]!), await broken.isCached(both[0]!)]).toEqual([false, false])
})

test('files stay on the device until they grow too many', async () => {
  let now = 0
  const store = memoryFileStore(() => ++now)
  const asked: string[] = []
  const files = new VapFiles(
    store,
    async (url) => {
      asked.push(url)
      return new Blob(['0123456789'])
    },
    25,
  )
  const load = (name: string) =>
    files.load({
      url: ` https://cdn.test/${name} `,
      cacheKey: `../${name}`,
      expectedBytes: 0,
      durationMillis: 0,
    })
  await Promise.all([load('a'), load('a')])
  await load('b')
  await load('a')
  expect(asked).toEqual(['https://cdn.test/a', 'https://cdn.test/b'])
  // At 10 bytes a file, a and b fit within 25 but c makes 30. The one to go is a, although it was
  // asked for after b: being read again doesn't renew a file.
  await load('c')
  expect((await store.list('/vap')).map(({ path }) => path)).toEqual(['/vap/..%2Fb.mp4', '/vap/..%2Fc.mp4'])
})
