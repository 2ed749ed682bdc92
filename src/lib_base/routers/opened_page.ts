import { signal } from '@preact/signals'
import { restartToLoad } from '../../platform/host/app_host'
import type { BaseLogic } from '../controller/base_logic'
import { share } from '../controller/shared'
import { logger } from '../log/x_log'
import type { AnyPage, PageEntry } from './page_entry'
import type { Route } from './route'

type Content = 'loading' | 'failed' | { readonly page: AnyPage; readonly logic: BaseLogic | undefined }

/** One opening of a page: loads its module, makes its controller, and leaves that to the route to close. */
export class OpenedPage {
  readonly #content = signal<Content>('loading')
  readonly #route: Route
  readonly #entry: PageEntry
  readonly #restart: typeof restartToLoad
  #isMissing = false

  constructor(route: Route, entry: PageEntry, restart = restartToLoad) {
    this.#route = route
    this.#entry = entry
    this.#restart = restart
  }

  get content(): Content {
    return this.#content.value
  }

  readonly load = async (): Promise<void> => {
    this.#content.value = 'loading'
    let page: AnyPage | undefined
    try {
      page = await this.#entry.load()
      if (!this.#route.isOpen) return
      this.#content.value = { page, logic: createLogic(page, this.#route) }
    } catch (error) {
      logger.error(`页面加载失败: route=${this.#route.name}`, { error })
      // A window that stayed open over a new version asks for files that are gone, and older browsers ask only once.
      if (!page && this.#isMissing) await this.#restart(() => this.#route.isOnTop)
      this.#isMissing = !page
      this.#content.value = 'failed'
    } finally {
      this.#route.disown(this.#route.comingIn)
    }
  }
}

function createLogic({ create, share: sharing }: AnyPage, route: Route): BaseLogic | undefined {
  if (create && sharing) {
    const { as, tag } = sharing(route)
    return share(route, as, () => create(route), tag)
  }
  const logic: BaseLogic | undefined = create?.(route)
  if (logic) route.own(logic).open()
  return logic
}
