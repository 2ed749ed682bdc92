import { asMap, readMember, readText } from '../../lib_base/util/record_reader'

/** The tabs of what a search finds, with their labels. */
export const SearchTab = { skills: '技能', users: '用户' } as const
export type SearchTab = keyof typeof SearchTab

/** What "/search" begins with. */
export interface SearchRouteArgs {
  readonly initialKeyword?: string
  readonly initialTab?: SearchTab
}

export const SearchRouteArgs = {
  tryParse(args: unknown): Required<SearchRouteArgs> {
    const map = asMap(args)
    return {
      initialKeyword: readText(map.initialKeyword),
      initialTab: readMember(map.initialTab, SearchTab, 'skills', { byName: true }),
    }
  },
}
