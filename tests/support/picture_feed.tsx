/*
 * Fills the page with a long two-column feed of pictures and scrolls through it at a steady speed,
 * to compare how many frames two kinds of picture view leave. Call show first: scroll moves the
 * body's first element, which show puts there.
 */
import { render } from 'preact'
import { VirtualMasonry } from '../../src/lib_base/widgets/list/virtual_masonry'
import { HomeNetworkImage } from '../../src/page/common/images/home_network_image'

export type PictureKind = 'app' | 'plain'

/**
 * In two columns that makes 500 rows of 230 px with 14 px between them, about 122,000 px, or a
 * minute of scrolling.
 */
const count = 1000

/** A feed of pictures that nobody has seen yet: with the app's own view, or with the browser's plain one. */
export function show(address: string, kind: PictureKind): void {
  // The kind is part of the address, so neither kind finds pictures that the other has already
  // loaded.
  const items = Array.from({ length: count }, (_, index) => ({ id: `${kind}${index}` }))
  const picture = (url: string, side: number) =>
    kind === 'app' ? (
      <HomeNetworkImage url={url} width={side} height={side} placeholderStyle="post" />
    ) : (
      <img
        src={url}
        alt=""
        style={{ display: 'block', width: `${side}px`, height: `${side}px`, objectFit: 'cover' }}
      />
    )
  document.body.style.margin = '0'
  const scroller = document.createElement('div')
  scroller.style.cssText = 'position: relative; height: 100vh; overflow: auto'
  document.body.replaceChildren(scroller)
  render(
    <VirtualMasonry
      items={items}
      columns={2}
      rowGap={14}
      columnGap={15}
      scroller={() => scroller}
      estimateHeight={() => 230}
      render={({ id }) => (
        <div style={{ height: '230px' }}>
          {picture(`${address}/${id}.webp`, 172)}
          {picture(`${address}/${id}-face.webp`, 24)}
        </div>
      )}
    />,
    scroller,
  )
}

/** Scrolls as a quick thumb does, and counts the frames that the screen got. */
export async function scroll(ms: number): Promise<number> {
  const scroller = document.body.firstElementChild!
  const start = performance.now()
  let frames = 0
  for (let now = start, last = start; now < start + ms; last = now) {
    now = await new Promise<number>(requestAnimationFrame)
    // Moves 2 px per millisecond that passed: 32 px after 16 ms, 100 px after 50 ms. Slow frames
    // thus lower the count, not the distance.
    scroller.scrollTop += 2 * (now - last)
    frames++
  }
  return frames
}
