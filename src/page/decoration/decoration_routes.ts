import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/decoration/mall',
    load: async () => (await import('./mall/decoration_mall_page')).decorationMallPage,
  },
]
