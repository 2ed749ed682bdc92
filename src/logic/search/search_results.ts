import { Lifetime } from '../../lib_base/controller/lifetime'
import { PagedList, pageAfter } from '../../lib_base/controller/paged_list'
import { type SkillGroupOption, searchSkillGroups } from '../../model/companion/skill_catalogue'
import type { SearchUserPageResp, SearchUserSummary } from '../../model/search/search_users'

interface SearchSources {
  readonly catalogue: Pick<PagedList<SkillGroupOption>, 'items'>
  readonly findUsers: (keyword: string, page: number) => Promise<SearchUserPageResp>
  /** Looks for others to show while nobody is found. */
  readonly recommend: () => Promise<void>
}

/** What one keyword finds. Once it is closed, nothing changes what it shows. */
export class SearchResults extends Lifetime {
  readonly users: PagedList<SearchUserSummary>

  readonly #keyword: string
  readonly #catalogue: SearchSources['catalogue']

  constructor(keyword: string, { catalogue, findUsers, recommend }: SearchSources) {
    super()
    this.#keyword = keyword
    this.#catalogue = catalogue
    this.users = new PagedList(
      this,
      async (page = 1, held) => {
        const answer = await findUsers(keyword, page)
        const { length } = answer.users
        if (held + length === 0) await recommend()
        return { items: answer.users, next: pageAfter({ ...answer, noMore: length === 0 }, held + length) }
      },
      {
        idOf: ({ userId }) => userId,
        name: '搜索用户',
        fallback: { first: '搜索用户失败', refresh: '搜索用户失败', more: '加载更多失败' },
      },
    )
  }

  /** The groups of the catalogue with the skills that it finds. */
  get skillGroups(): readonly SkillGroupOption[] {
    return searchSkillGroups(this.#catalogue.items, this.#keyword)
  }
}
