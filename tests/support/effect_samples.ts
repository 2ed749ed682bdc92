import { useWorkbench } from './workbench'

/** Opens the sample page, where each button plays one effect over a busy feed. Call at the top of a file. */
export function useEffectSamples() {
  const bench = useWorkbench()
  return async (prepare: () => void = () => {}) => {
    const window = await bench.open()
    const { page } = window
    await page.setViewportSize({ width: 390, height: 844 })
    await page.route(
      ({ pathname }) => pathname.startsWith('/media/effects/'),
      (route) => {
        const name = new URL(route.request().url()).pathname.split('/').at(-1)
        return name?.startsWith('gone')
          ? route.fulfill({ status: 404 })
          : route.fulfill({ path: `sandbox/effects/assets/${name}` })
      },
    )
    await page.evaluate(() => {
      document.body.innerHTML = '<div id="app" style="height: 100%"></div>'
    })
    await page.evaluate(prepare)
    await window.use('/src/dev/main.tsx', () => {})
    await page.click('[data-key=礼物与装扮动效]')
    const play = (name: string) => page.click(`[data-key="effect_${name}"]`)
    return { page, play }
  }
}
