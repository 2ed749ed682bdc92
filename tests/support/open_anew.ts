import type { Page } from 'playwright-core'

/** Like a reload, but what the page still asked for before it isn't taken for the new one's. */
export async function openAnew(phone: Page, watch: () => unknown): Promise<void> {
  const address = phone.url()
  await phone.goto('about:blank')
  await watch()
  await phone.goto(address)
}
