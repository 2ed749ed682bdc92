import { PagedList, pageAfter } from '../../lib_base/controller/paged_list'

interface PeoplePage<Item> {
  readonly records: readonly Item[]
  readonly page: number
  readonly total: number
  readonly noMore: boolean
}

/** People who come page by page, the latest first. */
export function peopleList<Item extends { readonly id: string }>(
  owner: { readonly isAlive: boolean },
  label: string,
  fetch: (page: number) => Promise<PeoplePage<Item>>,
): PagedList<Item> {
  const failed = `${label}加载失败`
  return new PagedList(
    owner,
    async (page = 1, held) => {
      const answer = await fetch(page)
      return { items: answer.records, next: pageAfter(answer, held + answer.records.length) }
    },
    {
      // Somebody who comes while one reads moves the others on by one.
      idOf: ({ id }) => id,
      name: label,
      fallback: { first: failed, refresh: failed, more: `${label}加载更多失败` },
    },
  )
}
