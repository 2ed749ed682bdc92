import type { Page } from 'playwright-core'
import type { NamedPages, PageName } from '../../src/lib_base/routers/open_page'
import type * as Pages from '../inside/pages'
import { onTop } from './find'

/**
 * Runs functions in a phone's app, with what a module of `tests/inside` exports; that has the app's own controllers,
 * managers and services at hand.
 *
 *   const on = inside<typeof Chat>('chat')
 *   const unread = await on(ann, ({ session }) => session.chatUnreadCount)
 */
export const inside =
  <Module>(name: string) =>
  <Result, Argument = undefined>(
    phone: Page,
    work: (module: Module, argument: Argument) => Result | Promise<Result>,
    argument?: Argument,
  ): Promise<Result> =>
    // As text, since the test's own bundler would rewrite an import.
    phone.evaluate(
      `import('/inside/${name}.js').then((module) => (${work})(module, ${JSON.stringify(argument)}))`,
    )

const onPages = inside<typeof Pages>('pages')

/** Keeps no handle on the page, as `waitForSelector` does: that would keep it alive when it has gone. */
const comes = (phone: Page, name: PageName) => phone.locator(onTop(name)).first().waitFor()

/** Opens a page whose arguments are plain values. One with a record of its own is opened inside, or by a link. */
export async function openPage<Name extends PageName>(
  phone: Page,
  name: Name,
  ...[args]: Parameters<NamedPages[Name]>
): Promise<void> {
  await onPages(phone, ({ open }, page) => open(page), [name, args] as const)
  await comes(phone, name)
}

/** Opens a page as a link of the back end does: `/chat/detail?targetUserId=10002`. */
export async function openLink(phone: Page, path: string): Promise<void> {
  await onPages(phone, (pages, path) => pages.openLink(path), path)
  await comes(phone, path.split('?')[0] as PageName)
}
