// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test } from 'vitest'
import { BaseLogic } from '../controller/base_logic'
import { reactive } from '../controller/reactive'
import { settle } from '../testing/fake_clock'
import { AppNavigator } from './navigator'
import { definePage } from './page_entry'
import { PageHost } from './page_host'

class RoomLogic extends BaseLogic {
  @reactive accessor seats: readonly string[] | undefined = ['房主']
}

test('a page whose view breaks says so, and can be tried again', async () => {
  const logic = new RoomLogic()
  const page = definePage({ create: () => logic, view: () => <p>{logic.seats!.join()}</p> })
  const entry = { name: '/room', load: async () => page }
  const navigator = new AppNavigator()
  void navigator.push(entry)
  const root = document.createElement('div')
  await act(async () => {
    render(<PageHost route={navigator.top!} entry={entry} onReady={() => {}} />, root)
    await settle()
  })
  expect(root.textContent).toBe('房主')
  await act(() => {
    logic.seats = undefined
  })
  const failed = root.querySelector('[data-key=page_failed]')
  expect(failed?.textContent).toContain('加载失败')
  logic.seats = ['主持']
  await act(() => {
    root.querySelector<HTMLElement>('[data-key=page_failed] [role=button]')?.click()
  })
  expect(root.textContent).toBe('主持')
})
