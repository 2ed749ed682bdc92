import type { BrowserContext, Page } from 'playwright-core'
import { expect } from 'vitest'
import { at } from './find'

/** What toasts have told each phone, and nobody has read yet. */
let unread = new WeakMap<Page, string[]>()

function unreadOf(phone: Page): string[] {
  const texts = unread.get(phone) ?? []
  unread.set(phone, texts)
  return texts
}

/** A toast is there for a second and a half, which a busy machine can miss: so each is noted as it comes. */
export async function noteToasts(context: BrowserContext): Promise<void> {
  await context.exposeBinding('noteToast', ({ page }, text: string) => void unreadOf(page).push(text))
  await context.addInitScript(() => {
    const { noteToast } = window as unknown as { noteToast(text: string): void }
    new MutationObserver((changes) => {
      for (const view of changes.flatMap(({ addedNodes }) => [...addedNodes]))
        if (view instanceof HTMLElement && view.dataset.key === 'message_bar')
          noteToast(view.lastElementChild?.textContent ?? '')
    }).observe(document, { childList: true, subtree: true })
  })
}

/** Those of an earlier test don't count. */
export function forgetToasts(): void {
  unread = new WeakMap()
}

/** Waits until a toast has told this, since the test began or the last one that it read. */
export async function readToast(phone: Page, text: string): Promise<void> {
  const told = unreadOf(phone)
  await expect.poll(() => told).toContainEqual(expect.stringContaining(text))
  told.splice(0, told.findIndex((each) => each.includes(text)) + 1)
}

/** Only one shows at a time: another one that comes meanwhile is lost. */
export async function untilToastIsGone(phone: Page): Promise<void> {
  await phone.waitForSelector(at('message_bar'), { state: 'detached' })
}
