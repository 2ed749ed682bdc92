import type { Page } from 'playwright-core'

/** Whether the browser would ask the user before it closes the window. */
export const asksBeforeLeaving = (phone: Page): Promise<boolean> =>
  phone.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))
