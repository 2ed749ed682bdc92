import type { Page } from 'playwright-core'
import type { NamedPages, PageName } from '../../src/lib_base/routers/open_page'
import type * as Pages from '../inside/pages'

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

/** Opens any of the app's pages, as if the person had found the way there. */
export async function openPage<Name extends PageName>(
  phone: Page,
  name: Name,
  ...[args]: Parameters<NamedPages[Name]>
): Promise<void> {
  await onPages(phone, ({ open }, page) => open(page), [name, args] as const)
  await phone.waitForSelector(`[data-route="${name}"][data-at=here]`)
}
