import type { SampleGroup } from '../../comm/sample'
import { BaseLogic } from '../../controller/base_logic'
import { PagedList } from '../../controller/paged_list'
import { RefreshController } from '../../controller/refresh_controller'
import { appNavigator } from '../../routers/navigator'
import { definePage } from '../../routers/page_entry'
import { EasyRefresh } from './easy_refresh'

class SampleListLogic extends BaseLogic {
  readonly refreshController = new RefreshController()
  #failed = false
  readonly rows = new PagedList(this, async (page = 1) => {
    await new Promise((done) => this.after(700, () => done(undefined)))
    if (page === 3 && !this.#failed) {
      this.#failed = true
      return Promise.reject(new Error('样例的一次失败'))
    }
    const items = Array.from({ length: 12 }, (_, row) => `第 ${(page - 1) * 12 + row + 1} 行`)
    return { items, next: page < 4 ? page + 1 : undefined }
  })
}

const list = definePage({
  create: () => new SampleListLogic(),
  view: ({ logic }) => (
    <EasyRefresh
      controller={logic.refreshController}
      headerColor="#18d35c"
      footerTexts={{ dragText: '上拉加载', failedText: '加载失败，请稍后重试' }}
      onRefresh={() => logic.rows.refresh()}
      onLoad={() => logic.rows.loadMore()}
    >
      {logic.rows.items.map((row) => (
        <p key={row} style={{ padding: '20px 24px', background: '#fff', marginBottom: '1px' }}>
          {row}
        </p>
      ))}
    </EasyRefresh>
  ),
})

export const samples: SampleGroup = {
  title: '列表',
  pages: [{ name: '/samples/list', load: async () => list }],
  samples: [{ name: '下拉刷新，上拉加载', open: () => appNavigator.push('/samples/list') }],
}
