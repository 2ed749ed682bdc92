import type { Page } from 'playwright-core'

/**
 * From now on these requests of a phone arrive, and it never hears of it. `phone.unrouteAll()` ends that.
 *
 *   await loseAnswers(ann, 'POST /api/v1/service-orders')
 */
export const loseAnswers = (phone: Page, ...requests: readonly string[]): Promise<unknown> =>
  phone.route('**/api/**', async (route) => {
    const request = route.request()
    const { pathname } = new URL(request.url())
    if (!requests.includes(`${request.method()} ${pathname}`)) return route.continue()
    await route.fetch()
    await route.abort()
  })
