import type { NamedPageEntry } from '../../lib_base/routers/open_page'
import { startupPage } from './startup_page'

/** The only page that comes with the app's first code. */
export const routes: readonly NamedPageEntry[] = [{ name: '/', load: async () => startupPage }]
