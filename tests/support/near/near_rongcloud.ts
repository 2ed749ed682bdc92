import { Dice } from '../../../sandbox/core/dice'
import { FakeClock } from '../../../src/lib_base/testing/fake_clock'
import { BadLine } from '../bad_line'
import { fakeRongcloud } from '../rongcloud/fake_rongcloud'
import { rongcloudPath } from '../rongcloud/rongcloud_service'
import { nearOrigin } from './near_back_end'
import { NearTown } from './near_town'

/** A town with RongCloud's service, a phone's line to it, and of that phone the kit alone. */
export class NearRongcloud extends NearTown {
  readonly line
  readonly kit

  constructor(override readonly clock = new FakeClock()) {
    super(clock, 'rongcloud')
    this.line = new BadLine(this, Dice.for('line', '1'), clock)
    const texts = new Map<string, string>()
    this.kit = fakeRongcloud({
      storage: {
        getItem: (key) => texts.get(key) ?? null,
        setItem: (key, text) => void texts.set(key, text),
      },
      deviceId: 'phone',
      openSocket: () => this.line.openSocket(nearOrigin + rongcloudPath),
      clock,
    })
  }

  /** What is on its way arrives before everything ends. */
  async close(): Promise<void> {
    this.line.set('open')
    await this.clock.pass(100)
    this.sandbox.close()
    await this.clock.pass(100)
  }
}
