import { render } from 'preact'
import { LoadImage } from '../../src/lib_base/widgets/basic/load_image'

/** Shows a picture in one view, and then in a second one, too: what can be seen before the next frame. */
export async function showTwice(url: string): Promise<readonly string[]> {
  await new Promise((onLoaded) => render(<LoadImage url={url} onLoaded={onLoaded} />, document.body))
  render(
    [1, 2].map((view) => <LoadImage key={view} url={url} />),
    document.body,
  )
  // Nothing but what is ready now.
  for (let step = 0; step < 20; step++) await undefined
  return [...document.images].map((image) => getComputedStyle(image).visibility)
}
