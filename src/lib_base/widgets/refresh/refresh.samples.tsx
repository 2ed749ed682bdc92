/*
 * Sets up a sample page with a list of numbered rows that can be refreshed and loaded further,
 * over a source that is slow and fails on purpose. The logic starts the first load in `onInit`;
 * the view hands the same paged list's `refresh`, `loadMore` and `load` to the pull, the footer
 * and the error button.
 */
import type { SampleGroup } from '../../comm/sample'
import { BaseLogic } from '../../controller/base_logic'
import { PagedList, pageAfter } from '../../controller/paged_list'
import { appNavigator } from '../../routers/navigator'
import { definePage } from '../../routers/page_entry'
import { getPageStateView } from '../state/page_state_view'
import { EasyRefresh } from './easy_refresh'

class SampleListLogic extends BaseLogic {
  /** Every other page fails at first. */
  readonly #failed = new Set<number>()
  readonly rows = new PagedList(
    this,
    async (page = 1, held) => {
      await new Promise((done) => this.after(700, () => done(undefined)))
      // The page is noted before the throw, so the next try for it succeeds: pages 1 and 3 fail
      // once each, page 2 comes at the first try.
      if (page % 2 === 1 && !this.#failed.has(page)) {
        this.#failed.add(page)
        throw new Error('样例的一次失败')
      }
      // Numbers go on from the rows held: with 12 held, these are rows 13 to 24.
      const items = Array.from({ length: 12 }, (_, row) => `第 ${held + row + 1} 行`)
      return { items, next: pageAfter({ page, total: 48 }, held + items.length) }
    },
    { name: '样例列表' },
  )

  protected override onInit(): void {
    void this.rows.load()
  }
}

const list = definePage({
  create: () => new SampleListLogic(),
  view: ({ logic: { rows } }) =>
    getPageStateView(
      rows,
      () => (
        <EasyRefresh
          controller={rows.refreshController}
          headerColor="#18d35c"
          footerTexts={{ dragText: '上拉加载', failedText: '加载失败，请稍后重试' }}
          onRefresh={rows.refresh}
          onLoad={rows.loadMore}
        >
          {rows.items.map((row) => (
            <p key={row} style={{ padding: '20px 24px', background: '#fff', marginBottom: '1px' }}>
              {row}
            </p>
          ))}
        </EasyRefresh>
      ),
      { errorActionLabel: '重新加载', errorOnPressed: rows.load },
    ),
})

export const samples: SampleGroup = {
  title: '列表',
  pages: [{ name: '/samples/list', load: async () => list }],
  samples: [{ name: '下拉刷新，上拉加载', open: () => appNavigator.push('/samples/list') }],
}
