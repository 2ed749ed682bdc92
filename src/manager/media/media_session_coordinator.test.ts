import { expect, test } from 'vitest'
import { MediaSessionCoordinator } from './media_session_coordinator'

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
