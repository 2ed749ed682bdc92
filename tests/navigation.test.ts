import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import type { AppNavigator } from '../src/lib_base/routers/navigator'
import type * as Toasts from '../src/lib_base/widgets/basic/app_toast'
import { atRest } from './support/at_rest'
import { isBefore } from './support/browser'
import { useWorkbench, type Window } from './support/workbench'

declare const samples: { navigator: AppNavigator; open(name: string): void }

const workbench = useWorkbench()
let phone: Window
let page: Page

/** Starts the samples' app in the page, as a reload of the real one does. */
async function start(): Promise<void> {
  await page.evaluate(() => {
    document.body.innerHTML = '<div id="app" style="height: 100%"></div>'
  })
  await phone.use('/src/dev/main.tsx', () => {})
  await page.waitForSelector('[data-key=samples_page]')
}

beforeEach(async () => {
  phone = await workbench.open()
  page = phone.page
  await page.setViewportSize({ width: 390, height: 844 })
  await start()
  return () => page.close()
})

const push = (count: number) =>
  page.evaluate((pages) => {
    for (let at = 0; at < pages; at++) void samples.navigator.push('/usual', at, { allowDuplicates: true })
  }, count)
const close = (count: number) =>
  page.evaluate((pages) => {
    for (let at = 0; at < pages; at++) samples.navigator.top?.close()
  }, count)

/** How many steps the app and the browser's history have, once both are at rest. */
async function steps() {
  const read = () =>
    page.evaluate(() => [samples.navigator.routes.length - 1, history.state?.step ?? 0] as const)
  await page.waitForTimeout(300)
  // The browser goes back in its own time.
  await expect.poll(async () => new Set(await read()).size, { message: 'both have as many' }).toBe(1)
  return read()
}

/**
 * Taps, and does so again as soon as another page lies under the finger. From inside, since on a busy machine two taps of
 * a test are never quick ones.
 */
const tapTwice = () =>
  page.evaluate(async () => {
    const place = { clientX: 195, clientY: 500 }
    const rows = () => document.elementsFromPoint(195, 500).filter((view) => view.matches('button'))
    const tap = () => {
      const view = document.elementFromPoint(195, 500) as HTMLElement
      view.dispatchEvent(new PointerEvent('pointerdown', { ...place, bubbles: true }))
      view.click()
    }
    const [tapped] = rows()
    const comes = new Promise<void>((done) => {
      const look = () => rows().some((row) => row !== tapped) && done()
      new MutationObserver(look).observe(document.body, { childList: true, subtree: true, attributes: true })
    })
    tap()
    await comes
    tap()
  })

test('the second of two quick taps doesn’t reach what the first one has brought to light', async () => {
  // They fade, so that each is in its place at once.
  await page.evaluate(() => {
    for (const at of [0, 1]) void samples.navigator.push('/fade', at, { allowDuplicates: true })
  })
  await steps()
  await page.evaluate(() => {
    const closeTop = (event: Event) => {
      event.stopPropagation()
      samples.navigator.top?.close()
    }
    addEventListener('click', closeTop, { capture: true, once: true })
  })
  await tapTwice()
  expect(await steps()).toEqual([1, 1])
  // Nor does the second tap reach a page that the first one has opened.
  await tapTwice()
  expect(await steps()).toEqual([2, 2])
  // Later the same place takes a tap.
  await page.locator('[data-route][data-at=here] button', { hasText: '第 6 行' }).click()
  expect(await steps()).toEqual([3, 3])
})

test('a tap on a message reaches what the message covers, unless that is disabled', async () => {
  const bar = phone.page.locator('[data-key=message_bar]')
  const samples = phone.page.locator('[data-key=samples_page]')
  await samples.evaluate((page) => {
    const below = Object.assign(document.createElement('button'), { disabled: true, id: 'below' })
    below.style.cssText = 'position: fixed; inset: 0'
    below.addEventListener('click', () => below.remove())
    page.append(below)
  })
  const below = phone.page.locator('#below')
  await phone.use('/src/lib_base/widgets/basic/app_toast.ts', ({ AppToast }: typeof Toasts) =>
    AppToast.show('好了', { durationMs: 60_000 }),
  )
  await bar.click()
  expect(await below.count()).toBe(1)
  await below.evaluate((button: HTMLButtonElement) => {
    button.disabled = false
  })
  await bar.click()
  expect(await below.count()).toBe(0)
})

test('the back key closes one page at a time, whatever happened before', async () => {
  await push(3)
  await close(2)
  await push(2)
  expect(await steps()).toEqual([3, 3])
  await page.goBack()
  expect(await steps()).toEqual([2, 2])

  // A key press that crosses a close, and a push right after it.
  await page.evaluate(() => {
    history.back()
    samples.navigator.top?.close()
    void samples.navigator.push('/fade')
  })
  await steps()

  await push(3)
  await phone.reload()
  await start()
  await push(1)
  expect(await steps()).toEqual([1, 1])
  await page.evaluate(() => samples.open('一个按钮'))
  await page.goBack()
  expect(await steps()).toEqual([2, 2])
  await page.getByRole('button', { name: '重新登录' }).click()
  await page.goBack()
  expect(await steps()).toEqual([0, 0])
  await page.goBack()
  expect(page.url()).toBe('about:blank')
})

test('a page below keeps its place and costs nothing', async () => {
  await page.evaluate(() => samples.open('默认转场'))
  const list = page.locator('[data-key=scroller]').first()
  await list.evaluate((element) => element.scrollTo(0, 500))
  await push(1)
  const isShown = () => list.evaluate((element) => element.checkVisibility({ visibilityProperty: true }))
  await expect.poll(isShown).toBe(false)
  await page.goBack()
  await expect.poll(isShown).toBe(true)
  expect(await list.evaluate((element) => element.scrollTop)).toBe(500)
})

test('pages that one tap has turned turn at the next, too, before an older browser says that they rest', async () => {
  const turnsAtOnce = await page
    .getByRole('button', { name: '翻两页' })
    .evaluate(async (button: HTMLElement) => {
      const pages = button.previousElementSibling as HTMLElement
      const turns = () => pages.style.scrollSnapType === 'none'
      const frame = () => new Promise(requestAnimationFrame)
      button.click()
      while (turns()) await frame()
      // The last move is told of with the next frame.
      for (const _ of [1, 2]) await frame()
      await new Promise((done) => setTimeout(done, 60))
      button.click()
      return turns()
    })
  expect(turnsAtOnce).toBe(true)
})

test('the focus stays in the dialog on top and returns after it, marked only for who uses a keyboard', async () => {
  const opener = page.getByRole('button', { name: '提示框' })
  const isFocused = () => opener.evaluate((element) => element === document.activeElement)
  const isMarked = () => opener.evaluate((element) => getComputedStyle(element).outlineStyle === 'solid')
  await opener.click()
  await page.getByRole('button', { name: '确认退出' }).waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(isFocused).toBe(true)
  // Before, a browser marks the focus after any key.
  if (!isBefore(145, page.context())) expect(await isMarked()).toBe(false)

  await opener.blur()
  await opener.focus()
  await page.keyboard.press('Enter')
  for (const name of ['取消', '确认退出', '关闭', '取消']) {
    await page.keyboard.press('Tab')
    if (await page.evaluate(() => document.activeElement === document.body)) await page.keyboard.press('Tab')
    expect(
      await page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent),
    ).toBe(name)
  }
  await page.keyboard.press('Escape')
  await expect.poll(isFocused).toBe(true)
  expect(await isMarked()).toBe(true)
})

test('a finger draws a page aside and a sheet down', async () => {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  const drag = async (from: readonly [number, number], to: readonly [number, number]) => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', share?: number) =>
      cdp.send('Input.dispatchTouchEvent', {
        type,
        touchPoints:
          share === undefined
            ? []
            : [{ x: from[0] + (to[0] - from[0]) * share, y: from[1] + (to[1] - from[1]) * share }],
      })
    await touch('touchStart', 0)
    for (let step = 1; step <= 10; step++) await touch('touchMove', step / 10)
    await page.waitForTimeout(150)
    await touch('touchEnd')
  }
  await page.evaluate(() => samples.open('默认转场'))
  expect(await steps()).toEqual([1, 1])
  await drag([5, 400], [70, 400])
  expect(await steps()).toEqual([1, 1])
  await drag([5, 400], [300, 400])
  expect(await steps()).toEqual([0, 0])

  await page.evaluate(() => samples.open('底部弹窗'))
  expect(await steps()).toEqual([1, 1])
  await atRest(page)
  await drag([200, 600], [200, 840])
  await expect.poll(steps).toEqual([0, 0])
  await page.getByText('结果：false').waitFor()

  await page.evaluate(() => samples.open('不肯关闭的弹窗'))
  await steps()
  await drag([200, 600], [200, 840])
  await page.mouse.click(200, 100)
  await page.goBack()
  expect(await steps()).toEqual([1, 1])
  const done = page.getByRole('button', { name: '完成', exact: true })
  expect((await done.boundingBox())?.y).toBeLessThan(800)
  await done.click()
  expect(await steps()).toEqual([0, 0])
})

test('a sheet rises with the keyboard and stays when that goes', async () => {
  await page.evaluate(() => samples.open('输入弹窗'))
  const save = page.getByRole('button', { name: '保存' })
  const lowerEdge = async () => {
    const box = await save.boundingBox()
    return box && Math.round(box.y + box.height)
  }
  await atRest(page)
  const before = (await lowerEdge())!
  await page.getByPlaceholder('写点什么').click()
  await page.setViewportSize({ width: 390, height: 500 })
  await expect.poll(lowerEdge).toBe(before - 344)
  await page.setViewportSize({ width: 390, height: 844 })
  await expect.poll(lowerEdge).toBe(before)
  expect(await steps()).toEqual([1, 1])
})

test('a mouse flicks the floating window away, which is no tap, and leaves it there', async () => {
  await page.evaluate(() => samples.open('显示或收起浮窗'))
  const window = page.locator('[data-key=floating_sample]')
  const left = async () => (await window.boundingBox())!.x
  await atRest(page)
  expect(await left()).toBeGreaterThan(195)
  const { x, y } = (await window.boundingBox())!
  await page.mouse.move(x + 20, y + 10)
  await page.mouse.down()
  await page.mouse.move(40, 300)
  await page.mouse.up()
  await expect.poll(left).toBeLessThan(20)
  await page.mouse.move(60, 305)
  await page.mouse.move(300, 305, { steps: 4 })
  expect(await left()).toBeLessThan(20)
  expect(await page.getByText('点按了浮窗').count()).toBe(0)
  await window.click()
  await page.getByText('点按了浮窗').waitFor()
})
