import type { Page } from 'playwright-core'

/** Whether a tap reaches a button in the very moment in which it comes, or comes to another place. */
export const takesTapsAtOnce = (phone: Page, button: string): Promise<boolean> =>
  phone.evaluate(async (button) => {
    const placeOf = () => document.querySelector(button)?.getBoundingClientRect()
    const before = placeOf()
    let now = before
    while (!now || now.top === before?.top) {
      await new Promise((done) => requestAnimationFrame(done))
      now = placeOf()
    }
    const under = document.elementFromPoint(now.left + now.width / 2, now.top + now.height / 2)
    return !!under?.closest(`${button}:enabled`)
  }, button)
