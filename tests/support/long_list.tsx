import { render } from 'preact'
import { BaseLogic } from '../../src/lib_base/controller/base_logic'
import { PagedList } from '../../src/lib_base/controller/paged_list'
import { RefreshController } from '../../src/lib_base/controller/refresh_controller'
import { VirtualMasonry } from '../../src/lib_base/widgets/list/virtual_masonry'
import { EasyRefresh } from '../../src/lib_base/widgets/refresh/easy_refresh'

/** What the list asked for: "first" or the number of a later page. */
export const asked: string[] = []
export const taps: string[] = []

class LongListLogic extends BaseLogic {
  readonly refreshController = new RefreshController()
  readonly rows = new PagedList(this, async (page = 0) => {
    asked.push(page === 0 ? 'first' : String(page))
    // The third page and all after it have nothing new, and don't say that they are the last.
    const items = page < 2 ? Array.from({ length: 20 }, (_, row) => `${page}-${row}`) : []
    return { items, next: page + 1 }
  })
}

/** Shows a list in a box that is as high as what it holds. */
export function show(): void {
  const logic = new LongListLogic()
  const List = () => (
    <EasyRefresh
      controller={logic.refreshController}
      onRefresh={() => logic.rows.refresh()}
      onLoad={() => logic.rows.loadMore()}
      dataKey="list"
    >
      {logic.rows.items.map((row) => (
        <button
          key={row}
          type="button"
          style={{ display: 'block', height: '300px' }}
          onClick={() => taps.push(row)}
        >
          {row}
        </button>
      ))}
    </EasyRefresh>
  )
  const box = document.createElement('div')
  document.body.style.margin = '0'
  document.body.replaceChildren(box)
  render(<List />, box)
}

/** Squares in four columns. Gives the column of each, in order. */
export async function layOut(ids: readonly string[]): Promise<readonly number[]> {
  const box = document.body.firstElementChild as HTMLElement
  box.style.width = '400px'
  render(
    <VirtualMasonry
      items={ids.map((id) => ({ id }))}
      columns={4}
      rowGap={0}
      columnGap={0}
      scroller={() => box}
      estimateHeight={(_, width) => width}
      render={({ id }) => <i data-id={id} style={{ display: 'block', height: '100px' }} />}
    />,
    box,
  )
  // What is drawn is measured, and may move what comes after it.
  for (let frame = 0; frame < 10; frame++) await new Promise((done) => requestAnimationFrame(done))
  const { left } = box.getBoundingClientRect()
  return ids.map(
    (id) => ((box.querySelector(`[data-id="${id}"]`)?.getBoundingClientRect().left ?? 0) - left) / 100,
  )
}
