import type { BrowserContext, Request } from 'playwright-core'
import type { HttpRequest } from '../../src/platform/http/http_engine'
import type { Services } from './bad_line'

/** From now on the pages of a browser's phone reach the back end by this line. */
export async function routePhone(phone: BrowserContext, line: Services): Promise<void> {
  await phone.route(/\/api\//, async (route) => {
    try {
      const { status, headers, body } = await line.http.send(await copyOf(route.request()))
      const date = headers.get('date') ?? ''
      await route.fulfill({ status, headers: { date, 'content-type': 'application/json' }, body })
    } catch {
      // The page may have gone meanwhile.
      await route.abort().catch(() => {})
    }
  })
  await phone.routeWebSocket(/\/im$/, (near) => {
    const far = line.openSocket(near.url())
    // The page takes the socket for open at once.
    const early: string[] = []
    far.onopen = () => {
      for (const text of early.splice(0)) far.send(text)
    }
    near.onMessage((text) => {
      if (far.readyState === 0) early.push(String(text))
      else far.send(String(text))
    })
    near.onClose(() => far.close())
    far.onmessage = ({ data }) => near.send(data)
    // A page can't be told that a line broke, only that somebody closed it.
    far.onclose = ({ code }) => void near.close({ code: Math.max(code, 3000) })
  })
}

const copyOf = async (request: Request): Promise<HttpRequest> => ({
  method: request.method(),
  url: request.url(),
  headers: {
    'Content-Type': 'application/json',
    Authorization: (await request.headerValue('authorization')) ?? '',
  },
  ...(request.postData() !== null && { body: request.postData()! }),
})
