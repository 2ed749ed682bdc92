import { expect, test, vi } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { settle } from '../../lib_base/testing/fake_clock'
import { Camera } from '../../platform/camera/camera'
import { CameraLogic } from './camera_logic'

test('who turns round twice, or to a camera that is broken and back, has the first one again', async () => {
  let held = 0
  vi.spyOn(Camera, 'open').mockImplementation(async (facing) => {
    if (facing === 'user' || held > 0) throw new Error('broken, or the phone has one open already')
    held++
    await settle()
    return { facing, close: () => void held-- } as unknown as Camera
  })
  void appNavigator.replaceAll('/page')
  const logic = new CameraLogic(appNavigator.top!)
  logic.open()
  for (const pause of [() => {}, settle]) {
    logic.turnRound()
    await pause()
    logic.turnRound()
    await expect.poll(() => [logic.camera?.facing, logic.hasFailed]).toEqual(['environment', false])
  }
  logic.close()
  expect(held).toBe(0)
})
