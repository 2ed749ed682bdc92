import { openPage, type PageName } from '../../src/lib_base/routers/open_page'

/** Without the promise, which settles only when the page is gone. */
export const open = ([name, args]: readonly [PageName, unknown]): void => {
  void (openPage as (name: PageName, args: unknown) => unknown)(name, args)
}
