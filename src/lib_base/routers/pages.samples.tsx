import type { SampleGroup } from '../comm/sample'
import css from '../page/page.module.css'
import { XAppBar } from '../widgets/basic/x_app_bar'
import { appNavigator } from './navigator'
import { definePage, type PageEntry } from './page_entry'
import type { Route } from './route'

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms))

const colours = ['#ffd6a5', '#caffbf', '#9bf6ff', '#bdb2ff', '#ffc6ff']

function ListPage({ route }: { route: Route }) {
  return (
    <main class={css.page} data-key={`page_${route.name}`}>
      <XAppBar title={`${route.name} · ${String(route.args ?? 1)}`} />
      <div style={{ flex: 1, overflowY: 'auto' }} data-key="scroller">
        <div style={{ display: 'flex', gap: '8px', overflowX: 'auto', padding: '12px' }}>
          {colours.concat(colours).map((colour, index) => (
            <div
              key={index}
              style={{
                flex: 'none',
                width: '96px',
                height: '64px',
                borderRadius: '10px',
                background: colour,
              }}
            />
          ))}
        </div>
        {Array.from({ length: 40 }, (_, index) => (
          <button
            key={index}
            type="button"
            data-ink=""
            style={{ display: 'block', width: '100%', padding: '18px 16px', textAlign: 'left' }}
            onClick={() =>
              appNavigator.push(route.name, Number(route.args ?? 1) + 1, { allowDuplicates: true })
            }
          >
            第 {index + 1} 行，点按打开下一页
          </button>
        ))}
      </div>
    </main>
  )
}

/** Moves itself: the dark comes and goes with the route, and the picture grows out of the middle. */
function OwnMotionPage({ route }: { route: Route }) {
  const share = route.phase === 'leaving' ? 0 : 1
  const motion = { transition: 'opacity 280ms, scale 280ms', animation: 'own-motion 280ms' }
  return (
    <main style={{ display: 'grid', height: '100%', placeItems: 'center' }} onClick={() => route.back()}>
      <style>{'@keyframes own-motion { from { opacity: 0; scale: 0.4 } }'}</style>
      <div
        style={{ position: 'absolute', inset: '-80%', background: '#000000', opacity: share, ...motion }}
      />
      <div
        style={{ width: '70%', aspectRatio: '1', background: '#9bf6ff', scale: share || 0.4, ...motion }}
      />
    </main>
  )
}

const page = definePage({ view: ListPage })
let failures = 0

const pages: readonly PageEntry[] = [
  { name: '/usual', load: async () => page },
  { name: '/fade', load: async () => page, transition: 'fade', durationMs: 280 },
  {
    name: '/own',
    load: async () => definePage({ view: OwnMotionPage }),
    transition: 'own',
    durationMs: 280,
  },
  { name: '/slow', load: () => wait(1500).then(() => page) },
  {
    name: '/broken',
    load: async () => {
      if (failures++ % 2 === 0) throw new Error('示例：页面代码没有到达')
      return page
    },
  },
]

export const samples: SampleGroup = {
  title: '页面',
  pages,
  samples: [
    { name: '默认转场', open: () => appNavigator.push('/usual') },
    { name: '淡入', open: () => appNavigator.push('/fade') },
    { name: '自带转场', open: () => appNavigator.push('/own') },
    { name: '加载很慢的页面', open: () => appNavigator.push('/slow') },
    { name: '加载失败的页面', open: () => appNavigator.push('/broken') },
    { name: '页面不存在', open: () => appNavigator.push('/nowhere') },
  ],
}
