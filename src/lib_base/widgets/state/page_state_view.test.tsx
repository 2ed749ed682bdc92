// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { BaseLogic } from '../../controller/base_logic'
import { getPageStateView } from './page_state_view'

class PageLogic extends BaseLogic {}

test('a page shows its content, or the placeholder of its state', async () => {
  const logic = new PageLogic()
  const reload = vi.fn()
  const root = document.createElement('div')
  const options = { emptyOnPressed: reload, errorOnPressed: reload, errorActionLabel: '重新加载' }
  // `act` lets the redraw finish before the text is read; without it the text could still be that
  // of the state before.
  const shows = async (change: () => void) => {
    await act(change)
    return root.textContent
  }
  render(
    getPageStateView(logic, () => <p>内容</p>, options),
    root,
  )
  expect(root.textContent).toBe('努力加载中...')
  expect(await shows(logic.setEmpty)).toBe('暂无数据')
  // Without an action label there is no button; the area itself has the role and takes the tap.
  expect(root.querySelector('button')).toBeNull()
  root.querySelector<HTMLElement>('[role=button]')?.click()
  // One call without arguments: the click event isn't handed on.
  expect(reload.mock.calls).toEqual([[]])

  expect(await shows(() => logic.setError(7, '房间已关闭'))).toBe('房间已关闭重新加载')
  root.querySelector('button')?.click()
  // The button's click bubbles to the area and runs the action there, so the count rises from 1 to
  // 2, not to 3.
  expect(reload).toHaveBeenCalledTimes(2)
  expect(await shows(() => logic.setViewState('error'))).toBe('加载失败，请点击重试重新加载')
  expect(await shows(logic.setIdle)).toBe('内容')
})
