import { openPage, type PageName } from '../../src/lib_base/routers/open_page'
import { openAppActionLink } from '../../src/routers/app_link_navigation'

// Nobody gets the promises: they settle only when the page is gone.

export const open = ([name, args]: readonly [PageName, unknown]): void => {
  void (openPage as (name: PageName, args: unknown) => unknown)(name, args)
}

export const openLink = (path: string): void => void openAppActionLink(`veltrano:/${path}`)
