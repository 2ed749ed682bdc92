import type { Page } from 'playwright-core'

/** Another window of the same phone, which its user is at from now on. Here every window has the focus all the time. */
export async function secondWindow(phone: Page): Promise<Page> {
  await phone.evaluate(() => {
    document.hasFocus = () => false
  })
  const second = await phone.context().newPage()
  await second.goto(phone.url())
  return second
}

/** The user turns from one window to the other. */
export async function turnTo(phone: Page, other: Page): Promise<void> {
  await other.evaluate(() => {
    document.hasFocus = () => false
  })
  await phone.evaluate(() => {
    document.hasFocus = () => true
    window.dispatchEvent(new Event('focus'))
  })
}
