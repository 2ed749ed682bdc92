import { render } from 'preact'
import { BaseLogic } from '../../src/lib_base/controller/base_logic'
import { reactive } from '../../src/lib_base/controller/reactive'
import { ReversedListController } from '../../src/lib_base/controller/reversed_list_controller'
import { ReversedList } from '../../src/lib_base/widgets/list/reversed_list'
import { tellScrollEnds } from '../../src/platform/motion/scroll_end'

interface Line {
  readonly id: number
  readonly height: number
}

export class Room extends BaseLogic {
  readonly list = new ReversedListController()
  @reactive accessor lines: readonly Line[] = linesFrom(0, 40)
  loads = 0

  /** New lines at the end, as many as drop off at the front. */
  add(count: number, dropped = 0): void {
    this.lines = [...this.lines, ...linesFrom(this.lines.at(-1)!.id + 1, count)].slice(dropped)
  }

  async loadOlder(): Promise<void> {
    this.loads++
    await new Promise((done) => this.after(50, () => done(undefined)))
    this.lines = [...linesFrom(this.lines[0]!.id - 20, 20), ...this.lines]
  }

  grow(id: number): void {
    this.lines = this.lines.map((line) => (line.id === id ? { id, height: line.height + 150 } : line))
  }
}

const linesFrom = (first: number, count: number): readonly Line[] =>
  Array.from({ length: count }, (_, at) => ({ id: first + at, height: 50 + ((first + at) & 3) * 10 }))

export const room = new Room()

const View = () => (
  <ReversedList
    controller={room.list}
    rows={room.lines}
    keyOf={({ id }) => String(id)}
    render={({ id, height }) => <p style={{ height: `${height}px`, margin: 0, background: '#ccc' }}>{id}</p>}
    onReachTop={() => room.loadOlder()}
    dataKey="list"
  />
)

export const show = () => {
  tellScrollEnds()
  document.body.style.cssText = 'height: 600px; margin: 0; --row-gap: 16px'
  render(<View />, document.body)
}

const list = () => document.querySelector<HTMLElement>('[data-key=list]')!
const rowOf = (id: number) => [...list().querySelectorAll('p')].find((row) => row.textContent === String(id))

/** Goes so far up from the end, or as far as there are lines, and says which line is in the middle of the screen then. */
export async function read(distance: number): Promise<number> {
  let before: number
  do {
    before = list().scrollTop
    list().scrollTop = -distance
    await settled()
  } while (list().scrollTop < before && room.loads === 0)
  const rows = [...list().querySelectorAll('p')]
  return Number(rows.find((row) => row.getBoundingClientRect().bottom > 300)?.textContent)
}

/** How far something moves a line on the screen. */
export async function moves(id: number, change: () => unknown): Promise<number> {
  const before = rowOf(id)!.getBoundingClientRect().top
  await change()
  await settled()
  return Math.round(rowOf(id)!.getBoundingClientRect().top - before)
}

export const state = () => ({
  fromEnd: Math.abs(Math.round(list().scrollTop)),
  isAtEnd: room.list.isAtEnd,
  newRows: room.list.newRowCount,
})

/** Two frames, and the time that a movement takes. What follows runs between two frames, as what the network brings. */
export const settled = () =>
  new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(done, 300))))

/** How far from its end the list is drawn in the next frames, and what the browser animates by itself then. */
export async function ride() {
  const distances: number[] = []
  const animated = new Set<Animation>()
  while (distances.length === 0 || distances.at(-1)! > 0) {
    await new Promise(requestAnimationFrame)
    distances.push(state().fromEnd)
    for (const animation of list().getAnimations({ subtree: true })) animated.add(animation)
  }
  return { distances, animated: animated.size }
}
