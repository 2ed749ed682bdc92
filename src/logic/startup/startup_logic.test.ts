import { expect, test, vi } from 'vitest'
import { settle } from '../../lib_base/testing/fake_clock'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { StartupLogic } from './startup_logic'

const key = 'veltrano_privacy_accepted_v1'

test('a second call joins the run that is under way', async () => {
  let finish = () => {}
  const initialize = vi.fn(
    () =>
      new Promise<void>((done) => {
        finish = done
      }),
  )
  const logic = new StartupLogic({ initialize, preferences: memoryPreferences() })
  const runs = [
    logic.acceptPrivacyAndInitialize({ skipPersist: true }),
    logic.acceptPrivacyAndInitialize({ skipPersist: true }),
  ]
  await settle()
  expect(logic.initializing).toBe(true)
  finish()
  await Promise.all(runs)
  expect(initialize).toHaveBeenCalledOnce()
  expect([logic.initializing, logic.hasConsent]).toEqual([false, false])
})

test('a retry stores the consent whose own write failed', async () => {
  const preferences = memoryPreferences()
  const initialize = vi.fn(async () => {})
  const set = vi.spyOn(preferences, 'set').mockImplementationOnce(() => {
    throw new Error('full')
  })
  const logic = new StartupLogic({ initialize, preferences })
  await expect(logic.acceptPrivacyAndInitialize({ skipPersist: false })).rejects.toThrow('full')
  expect(initialize).not.toHaveBeenCalled()
  await logic.acceptPrivacyAndInitialize({ skipPersist: true })
  expect(preferences.get(key)).toBe('true')
  await logic.acceptPrivacyAndInitialize({ skipPersist: true })
  expect(set).toHaveBeenCalledTimes(2)
})
