import { render } from 'preact'
import { LoadImage } from '../../src/lib_base/widgets/basic/load_image'

/** Shows a picture in one view, and then in two on a busy page: what can be seen before the next frame, and moves after it. */
export async function showAgain(url: string) {
  await new Promise((onLoaded) => render(<LoadImage url={url} onLoaded={onLoaded} />, document.body))
  render(
    [1, 2].map((view) => <LoadImage key={view} url={url} />),
    document.body,
  )
  for (const end = performance.now() + 100; performance.now() < end; );
  // Only what is ready now goes on here, before the next frame.
  for (let step = 0; step < 20; step++) await undefined
  const seen = [...document.images].map((image) => getComputedStyle(image).visibility)
  await new Promise((loaded) => setTimeout(loaded, 50))
  return { seen, moving: document.getAnimations().length }
}
