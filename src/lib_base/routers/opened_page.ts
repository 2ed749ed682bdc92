import { signal } from '@preact/signals'
import type { BaseLogic } from '../controller/base_logic'
import { logger } from '../log/x_log'
import type { AnyPage, PageEntry } from './page_entry'
import type { Route } from './route'

type Content = 'loading' | 'failed' | { readonly page: AnyPage; readonly logic: BaseLogic | undefined }

/** One opening of a page: loads its module, makes its controller, and leaves that to the route to close. */
export class OpenedPage {
  readonly #content = signal<Content>('loading')
  readonly #route: Route
  readonly #entry: PageEntry

  constructor(route: Route, entry: PageEntry) {
    this.#route = route
    this.#entry = entry
  }

  get content(): Content {
    return this.#content.value
  }

  readonly load = async (): Promise<void> => {
    this.#content.value = 'loading'
    try {
      const page = await this.#entry.load()
      if (!this.#route.isOpen) return
      const logic: BaseLogic | undefined = page.create?.(this.#route)
      if (logic) this.#route.own(logic).open()
      this.#content.value = { page, logic }
    } catch (error) {
      logger.error(`页面加载失败: route=${this.#route.name}`, { error })
      this.#content.value = 'failed'
    }
  }
}
