import { render } from 'preact'
import { useState } from 'preact/hooks'
import { RefreshController } from '../../src/lib_base/controller/refresh_controller'
import { EasyRefresh } from '../../src/lib_base/widgets/refresh/easy_refresh'
import { Sortable } from '../../src/lib_base/widgets/sortable/sortable'

export const sorts: string[] = []
export let refreshes = 0
export let taps = 0
/** Somebody else sorts the items anew. */
export let reverse = () => {}

const controller = new RefreshController()
const refresh = async () => {
  refreshes++
  return 'success' as const
}

function Sorted({ layout }: { layout: 'list' | 'grid' }) {
  const [order, setOrder] = useState([...'abcdefghijkl'])
  reverse = () => setOrder(order.toReversed())
  const sort = (from: number, to: number) => {
    sorts.push(`${from}>${to}`)
    setOrder(order.toSpliced(from, 1).toSpliced(to, 0, order[from]!))
  }
  return (
    <div style={{ height: '600px' }}>
      <EasyRefresh controller={controller} onRefresh={refresh} dataKey="scroller">
        <Sortable layout={layout} onSort={sort}>
          {order.map((letter, at) => (
            <button
              key={letter}
              type="button"
              data-sort={at}
              style={{
                display: layout === 'list' ? 'block' : 'inline-block',
                width: '100px',
                height: '100px',
              }}
              onClick={() => taps++}
            >
              {letter}
            </button>
          ))}
        </Sortable>
      </EasyRefresh>
    </div>
  )
}

export function show(layout: 'list' | 'grid'): void {
  document.body.style.cssText = 'margin: 0; width: 400px'
  render(null, document.body)
  render(<Sorted layout={layout} />, document.body)
}

export const state = () => ({
  order: [...document.querySelectorAll('[data-sort]')].map((item) => item.textContent).join(''),
  scrolled: document.querySelector('[data-key=scroller] > *')!.scrollTop,
  refreshes,
  taps,
})
