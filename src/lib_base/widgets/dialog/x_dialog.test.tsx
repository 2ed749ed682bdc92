// @vitest-environment happy-dom
import { render } from 'preact'
import { beforeEach, expect, test } from 'vitest'
import { Barrier } from '../../routers/barrier'
import { appNavigator } from '../../routers/navigator'
import type { Route } from '../../routers/route'
import { RouteContext } from '../../routers/route_context'
import { XDialog } from './x_dialog'
import { XDialogShell } from './x_dialog_shell'

// Leaves a single route before each test, which the count of open routes further down relies on.
// The void keeps the hook from returning a value, which the runner would await or call as a
// cleanup.
beforeEach(() => void appNavigator.replaceAll('/home'))

/** Draws what is on top, as the app would. */
function draw() {
  const route = appNavigator.top!
  const root = document.createElement('div')
  render(route.options.view?.(route), root)
  const buttons = [...root.querySelectorAll('button')]
  return { root, buttons, tap: (at: number) => buttons[at]?.click(), text: root.textContent }
}

const ask = (cancelText?: string) =>
  XDialog.showAlert({ title: '退出登录', message: '确定退出吗', confirmText: '退出', cancelText })

// Buttons are counted in document order: cancel is 0, confirm 1, and the close button 2, because
// the shell draws it after its content.
test.each([
  ['the cancel button', () => draw().tap(0), false],
  ['the confirm button', () => draw().tap(1), true],
  ['the close button', () => draw().tap(2), false],
  ['the back key', () => appNavigator.back(), undefined],
  ['its page going', () => void appNavigator.replaceAll('/auth'), undefined],
])('an alert that %s closes answers %s', async (_, close, answer) => {
  const asked = ask('取消')
  close()
  expect(await asked).toBe(answer)
})

test('a dialog that closes by its button or beside it has no answer', async () => {
  for (const place of ['.beside', '.close']) {
    const asked = XDialog.showCustom({
      // The handler passes on whatever it is given, so a click event leaking through from the
      // shell would turn up as the answer.
      builder: (route) => (
        <XDialogShell onClose={(answer?: unknown) => route.close(answer)} barrierDismissible showCloseButton>
          确定吗
        </XDialogShell>
      ),
    })
    draw().root.querySelector<HTMLElement>(place)?.click()
    expect(await asked, place).toBeUndefined()
  }
})

test('a tap beside closes a dialog or sheet only once it has come up', () => {
  const views = [
    (route: Route) => <Barrier route={route} />,
    () => <XDialogShell barrierDismissible>好</XDialogShell>,
  ]
  for (const view of views) {
    // Only supplies a fresh route; the view under test is rendered by hand with that route as its
    // context.
    void XDialog.showCustom({ builder: () => undefined })
    const route = appNavigator.top!
    const root = document.createElement('div')
    render(<RouteContext.Provider value={route}>{view(route)}</RouteContext.Provider>, root)
    // The shell has a separate area beside it; where none is found, the outermost element takes
    // the tap.
    const tap = () =>
      (root.querySelector<HTMLElement>('.beside') ?? (root.firstElementChild as HTMLElement)).click()
    tap()
    expect(route.isOpen).toBe(true)
    // Until now the route was still entering, and the shell ignores taps in that phase. Setting it
    // by hand stands for the end of the entrance.
    route.phase = 'resting'
    tap()
    expect(route.isOpen).toBe(false)
  }
})

test('the confirm action runs when the alert is gone', () => {
  let open = 0
  void XDialog.showAlert({
    title: '',
    message: '',
    confirmText: '好',
    onConfirm: () => {
      // Counts the routes at the moment of the call. The alert closes its route first, so only the
      // home page is left; the other order would give 2.
      open = appNavigator.routes.length
    },
  })
  draw().tap(0)
  expect(open).toBe(1)
})

test('an empty cancel text still gives the button; none gives none', () => {
  void ask()
  // The last, empty entry is the close button, which holds just a drawing. In the second list the
  // first empty entry is the cancel button.
  expect(draw().buttons.map((button) => button.textContent)).toEqual(['退出', ''])
  void ask('')
  expect(draw().buttons.map((button) => button.textContent)).toEqual(['', '退出', ''])
})

test('a sheet that answers a question says no when it goes without an answer', async () => {
  const asked = XDialog.showBottomSheet<boolean>({ builder: () => '要吗', dismissValue: false })
  // Going back leaves no result, and showCustom then puts dismissValue in its place. The 3 below
  // passes through unchanged.
  appNavigator.back()
  expect(await asked).toBe(false)
  const picked = XDialog.showBottomSheet({
    builder: (route) => <button type="button" onClick={() => route.close(3)} />,
  })
  draw().tap(0)
  expect(await picked).toBe(3)
})
