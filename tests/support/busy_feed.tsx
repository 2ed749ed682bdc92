import { render } from 'preact'
import { useEachFrame } from '../../src/lib_base/controller/use_each_frame'
import { ReversedList } from '../../src/lib_base/widgets/list/reversed_list'
import { Room } from './reversed_list'

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** A feed that two hundred events a second go into: how often it was drawn, and the screen too. Runs in the page. */
export async function flood(seconds: number, isDrawnEachFrame: boolean) {
  const room = new Room()
  let drawings = 0
  const Feed = () => {
    const rows = isDrawnEachFrame ? useEachFrame(() => room.lines) : room.lines
    drawings++
    return (
      <ReversedList
        controller={room.list}
        rows={rows}
        keyOf={({ id }) => String(id)}
        render={({ id }) => <p>第 {id} 条消息：大家晚上好，欢迎来到房间</p>}
        dataKey="list"
      />
    )
  }
  document.body.style.cssText = 'height: 600px; margin: 0'
  render(<Feed />, document.body)
  room.add(160)
  await pause(500)

  let frames = 0
  const count = () => {
    frames++
    frame = requestAnimationFrame(count)
  }
  let frame = requestAnimationFrame(count)
  drawings = 0
  const start = performance.now()
  const events = setInterval(() => room.add(1, 1), 5)
  await pause(seconds * 1000)
  clearInterval(events)
  cancelAnimationFrame(frame)
  const took = (performance.now() - start) / 1000
  await pause(100)
  const newest = document
    .querySelector('[data-key=list]')
    ?.textContent?.includes(`第 ${room.lines.at(-1)?.id} 条`)
  render(null, document.body)
  return { drawings, frames, framesASecond: Math.round(frames / took), newest }
}
