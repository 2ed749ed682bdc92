import type { PageEntry } from '../lib_base/routers/page_entry'

/** Every feature exports `routes` from its own `<feature>_routes.ts`; nothing else needs to know a new page. */
const features = import.meta.glob<{ routes: readonly PageEntry[] }>('../page/*/*_routes.ts', { eager: true })

export class AppRouters {
  static readonly pages: readonly PageEntry[] = Object.values(features).flatMap((feature) => feature.routes)
}
