/*
 * Shows four coloured pages that turn by swipe or by a button, which moves two pages on and wraps
 * round: from index 3, (3 + 2) % 4 gives 1.
 */
import { useState } from 'preact/hooks'
import type { SampleGroup } from '../../comm/sample'
import { PageScroll } from './page_scroll'
import { SnapPager } from './snap_pager'

const colours = ['#ffe3ea', '#dff2ff', '#e0f9e8', '#efe8ff']

/** A swipe tells of the page that it ends on, a tap of none that it passes. */
function Pages() {
  const [turned, setTurned] = useState(0)
  // Kept in state, since a new `PageScroll` at each drawing would be attached anew and begin at
  // the first page.
  const [scroll] = useState(() => new PageScroll(0, { onTurn: setTurned }))
  return (
    <>
      <SnapPager scroll={scroll}>
        {colours.map((background, at) => (
          <p key={background} style={{ background, padding: '40px 20px' }}>
            第 {at + 1} 页，手指翻到过第 {turned + 1} 页
          </p>
        ))}
      </SnapPager>
      <button type="button" onClick={() => scroll.goTo((scroll.index + 2) % colours.length, 240)}>
        翻两页
      </button>
    </>
  )
}

export const samples: SampleGroup = { title: '翻页', samples: [{ name: '左右翻页', view: () => <Pages /> }] }
