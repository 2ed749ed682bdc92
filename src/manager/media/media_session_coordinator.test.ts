import { expect, test } from 'vitest'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { registry } from '../../lib_base/controller/registry'
import { MediaSessionCoordinator, shareSound } from './media_session_coordinator'

test('one owner at a time, and only the owner gives the claim back', () => {
  const media = new MediaSessionCoordinator()
  expect(media.claimCall('  ')).toBe(false)
  expect(media.canClaimCall('')).toBe(false)
  expect(media.claimLiveRoom(' r1 ')).toBe(true)
  expect(media.claimLiveRoom('r1')).toBe(true)
  expect([media.claimLiveRoom('r2'), media.claimCall('c1'), media.canClaimCall('r1')]).toEqual([
    false,
    false,
    false,
  ])

  media.releaseCall('r1')
  media.releaseLiveRoom('R1')
  expect(media.currentClaim).toEqual({ kind: 'liveRoom', scopeId: 'r1' })

  media.releaseLiveRoom('r1 ')
  expect(media.claimCall('c1')).toBe(true)
  expect(media.hasActiveLiveRoom).toBe(false)
})

class Owner extends Lifetime {}

test('of two clips the one that began last goes on, until a call begins', () => {
  const media = registry.put(MediaSessionCoordinator, new MediaSessionCoordinator())
  const ended: string[] = []
  const clip = (name: string) => {
    const owner = new Owner()
    return { owner, begin: shareSound(owner, () => ended.push(name)) }
  }
  const [a, b, c] = [clip('a'), clip('b'), clip('c')]
  a.begin()
  a.begin()
  b.begin()
  expect(ended).toEqual(['a'])
  b.owner.close()
  c.begin()
  expect(ended).toEqual(['a'])
  media.claimCall('1')
  expect(ended).toEqual(['a', 'c'])
  for (const { owner } of [a, c]) owner.close()
  registry.delete(MediaSessionCoordinator)
})
