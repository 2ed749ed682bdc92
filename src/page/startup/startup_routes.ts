import type { PageEntry } from '../../lib_base/routers/page_entry'
import { startupPage } from './startup_page'

/** The only page that comes with the app's first code. */
export const routes: readonly PageEntry[] = [{ name: '/', load: async () => startupPage }]
