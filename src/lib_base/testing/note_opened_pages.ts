import { beforeEach, vi } from 'vitest'
import { appNavigator } from '../routers/navigator'

/**
 * Call at the top of a unit test's file: pages that controllers open are noted, and left at once.
 *
 *   const { push } = noteOpenedPages()
 *
 *   expect(push).toHaveBeenCalledWith('/orders/detail', { serviceOrderId: '7' }, undefined)
 */
export function noteOpenedPages() {
  const pages = { push: vi.spyOn(appNavigator, 'push'), replace: vi.spyOn(appNavigator, 'replace') }
  beforeEach(() => {
    for (const open of Object.values(pages)) open.mockReset().mockResolvedValue(undefined)
  })
  return pages
}
