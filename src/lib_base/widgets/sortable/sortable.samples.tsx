/*
 * Shows `Sortable` as a list and as a grid. Both views draw their items from the order kept by
 * `useOrder`, mark each with its current position in `data-sort`, and pass `sort` as `onSort`, so
 * a call of it redraws them in the new order.
 */
import { useState } from 'preact/hooks'
import type { SampleGroup } from '../../comm/sample'
import { AppToast } from '../basic/app_toast'
import { Sortable } from './sortable'
import css from './sortable.samples.module.css'

const useOrder = (count: number) => {
  const [order, setOrder] = useState(() => Array.from({ length: count }, (_, at) => at + 1))
  const sort = (from: number, to: number) => {
    const others = order.filter((_, at) => at !== from)
    // `to` counts in the list without the moved item: 1 2 3 4 sorted from 0 to 2 leaves 2 3 4,
    // then gives 2 3 1 4.
    setOrder([...others.slice(0, to), order[from]!, ...others.slice(to)])
  }
  return [order, sort] as const
}

function Skills() {
  const [order, sort] = useOrder(6)
  return (
    <Sortable layout="list" onSort={sort} class={css.list} dataKey="sample_sort_list">
      {order.map((skill, at) => (
        <div key={skill} data-sort={at} class={css.row} style={{ height: `${44 + (skill % 3) * 16}px` }}>
          技能 {skill}
        </div>
      ))}
    </Sortable>
  )
}

/**
 * The last tile has no `data-sort`, so it takes no part in the sorting.
 */
function Photos() {
  const [order, sort] = useOrder(5)
  return (
    <Sortable layout="grid" onSort={sort} class={css.grid} dataKey="sample_sort_grid">
      {order.map((photo, at) => (
        <button
          key={photo}
          type="button"
          data-sort={at}
          class={css.tile}
          onClick={() => AppToast.show(`看照片 ${photo}`)}
        >
          {photo}
        </button>
      ))}
      <div class={css.tile}>＋</div>
    </Sortable>
  )
}

export const samples: SampleGroup = {
  title: '长按拖动排序',
  samples: [
    { name: '列表', view: () => <Skills /> },
    { name: '九宫格', view: () => <Photos /> },
  ],
}
