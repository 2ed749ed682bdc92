import type { PageName } from '../../src/lib_base/routers/open_page'

/** Finds a view by its `data-key`. */
export const at = (key: string) => `[data-key="${key}"]`

/** Finds a page once it is the one on top. */
export const onTop = (name: PageName) => `[data-route="${name}"][data-at=here]`
