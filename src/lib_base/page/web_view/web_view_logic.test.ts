/*
 * Runs WebViewLogic against a fake web view and plays the platform's part by calling its handlers
 * directly: navigation, progress, finished loads, messages and device requests. `open` builds the
 * logic from raw route arguments and hands back what it did to the outside: addresses loaded,
 * cookies written, apps launched, calls to close. The last test needs none of this, as it checks a
 * plain function that picks how a file input is served.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { WebView, WebViewDelegate } from '../../../platform/web_view/web_view'
import { logger } from '../../log/x_log'
import { WebViewPageRouteArgs } from '../../model/web_view_page_route_args'
import { WebViewAuthCookieService } from '../../service/web_view_auth_cookie_service'
import { WebViewPermissionRequestRegistry } from '../../service/web_view_permission_request'
import { settle } from '../../testing/fake_clock'
import { WebViewLogic } from './web_view_logic'
import { resolveAndroidWebViewFileSelectionStrategy } from './web_view_messages'
import { XiaohongshuLauncher } from './xiaohongshu_launcher'

class FakeWebView implements WebView {
  readonly loaded: string[] = []
  url = ''
  /**
   * Set by a test to say whether the view has a page to go back to; `goBack` only counts calls and
   * doesn't change it.
   */
  canGoBack = false
  load = (url: string) => void this.loaded.push(url)
  goBack = vi.fn()
  show() {}
  close() {}
}

async function open(args: unknown) {
  const view = new FakeWebView()
  const closed = vi.fn()
  const cookies: string[] = []
  const launched: string[] = []
  const logic = new WebViewLogic({
    routeArgs: WebViewPageRouteArgs.fromRouteArguments(args),
    closeHandler: closed,
    createWebView: (_: WebViewDelegate) => view,
    cookies: new WebViewAuthCookieService({
      async setCookie({ name, value, domain, path }) {
        // One line for each write, in order, so that a test sees the clearing before the setting.
        cookies.push(`${domain}${path} ${name}=${value}`)
      },
    }),
    launcher: new XiaohongshuLauncher(async (url, mode) => launched.push(`${mode} ${url}`) > 1),
  })
  logic.open()
  // Cookies are written asynchronously and the page loads after that, so the results are there
  // only once pending promises have run.
  await settle()
  return { logic, view, closed, cookies, launched }
}

afterEach(() => {
  // The handler is static and would otherwise stay in place for the next test, as would the spies
  // on the logger.
  WebViewPermissionRequestRegistry.handler = undefined
  vi.restoreAllMocks()
})

/**
 * Untidy on purpose: the name has to be trimmed, "A.cn " and "a.cn" are one domain, the empty
 * domain drops out, and the empty path becomes "/".
 */
const authCookie = { name: ' vt ', value: 't', domains: ['A.cn ', 'a.cn', '', 'api.cn'], path: '' }

test.each([
  ['https://a.cn/x', ['a.cn/ vt=', 'api.cn/ vt=', 'a.cn/ vt=t', 'api.cn/ vt=t']],
  ['http://127.0.0.1:8081/x', ['a.cn/ vt=', 'api.cn/ vt=', 'a.cn/ vt=t', 'api.cn/ vt=t']],
  ['http://a.cn/x', []],
])('the login cookie goes only where nobody can read it on the way: %s', async (url, written) => {
  const { view, cookies } = await open({ url, authCookie })
  expect(cookies).toEqual(written)
  expect(view.loaded).toEqual([url])
})

test('only web pages load, and no address in the log shows what its query carries', async () => {
  const lines: string[] = []
  const keep = (line: string) => void lines.push(line)
  for (const level of ['debug', 'info', 'warning'] as const) vi.spyOn(logger, level).mockImplementation(keep)
  expect((await open({ url: 'javascript:alert(1)' })).view.loaded).toEqual([])
  expect((await open('no map')).view.loaded).toEqual([])
  const { logic } = await open({ url: 'https://a.cn/x?token=secret', authCookie })
  for (const url of ['data:text/html,x', 'blob:https://a.cn/1', 'ALIPAYS://pay', 'file:///etc/passwd']) {
    expect(logic.onNavigationRequest(url)).toBe('prevent')
  }
  expect(logic.onNavigationRequest('https://www.xiaohongshu.com/explore/1?k=secret')).toBe('navigate')
  logic.onMessage('hello')
  // The name of the parameter must be there: this proves that the address was logged at all,
  // without which the next check would pass on an empty log.
  expect(lines.join()).toContain('token')
  expect(lines.join()).not.toContain('secret')
})

test('the title is the given one, or the document has its say', async () => {
  // A blank title counts as none, so the trimmed fallback is used. The string "true" doesn't
  // switch the preference on; only the boolean below does.
  const given = await open({
    url: 'https://a.cn',
    title: ' ',
    fallbackTitle: ' 协议 ',
    preferPageTitle: 'true',
  })
  given.logic.onPageFinished('https://a.cn', '另一个')
  expect(given.logic.title).toBe('协议')
  const preferring = await open({ url: 'https://a.cn', title: '客服', preferPageTitle: true })
  // A blank document title doesn't replace the given one, even where the document is preferred.
  preferring.logic.onPageFinished('https://a.cn', '  ')
  expect(preferring.logic.title).toBe('客服')
  preferring.logic.onPageFinished('https://a.cn', ' 在线客服 ')
  expect(preferring.logic.title).toBe('在线客服')
})

test('a page that has loaded without a word may forbid frames, and stay white', async () => {
  const { logic } = await open({ url: 'https://a.cn' })
  // The steps run one after the other on the same logic, so each row starts from the state that
  // the row before has left.
  const isSilentAfter = (step: () => void) => {
    step()
    return logic.isSilent
  }
  const finish = () => logic.onPageFinished('https://a.cn', '')
  const load = (percent: number) => () => logic.onProgress(percent)
  // A page of ours speaks just before the frame has loaded or just after.
  expect([load(10), load(100), finish].map(isSilentAfter)).toEqual([false, true, false])
  expect([load(10), finish, load(100)].map(isSilentAfter)).toEqual([false, false, false])
  // The 10 percent begins a new load, which forgets that the last one finished; otherwise 100
  // would not count as silent here.
  expect([load(10), load(100)].map(isSilentAfter)).toEqual([false, true])
})

test('a page may close itself, once', async () => {
  const { logic, closed } = await open({ url: 'https://a.cn' })
  // None of these may close the page: neither an empty or broken text, nor another action, nor the
  // right word as a JSON string instead of an object.
  for (const message of ['', '[]', '{"action":"open"}', 'no json', '"close"']) logic.onMessage(message)
  expect(closed).not.toHaveBeenCalled()
  // Case and outer spaces don't matter. The two messages together may call the handler only once.
  logic.onMessage(' CLOSE ')
  logic.onMessage('{"action":" Close "}')
  expect(closed).toHaveBeenCalledOnce()
})

test('going back leaves the page only from its first address', async () => {
  const { logic, view, closed } = await open({ url: 'https://a.cn' })
  view.canGoBack = true
  logic.goBack()
  expect([view.goBack.mock.calls.length, closed.mock.calls.length]).toEqual([1, 0])
  view.canGoBack = false
  logic.goBack()
  expect(closed).toHaveBeenCalledOnce()
})

test('an address of the Xiaohongshu app opens that, or the best web page seen so far', async () => {
  const { logic, launched } = await open({ url: 'https://a.cn/act' })
  // The best one changes three times: the front page beats an address elsewhere, a short link to a
  // note beats the front page, and the full address of a note beats the short link. The last two
  // are no better than that, so item 7 stays.
  const seen = [
    'https://xiaohongshu.com/',
    'https://xhslink.com/explore/s',
    'https://www.xiaohongshu.com/discovery/item/7',
    'https://xhslink.com/explore/late',
    'https://b.cn/other',
  ]
  for (const url of seen) logic.onPageFinished(url, '')
  expect(logic.onNavigationRequest('XHSdiscover://item/7')).toBe('prevent')
  // The navigation is refused at once, while the launches follow asynchronously. The app's address
  // fails first, then the web page is opened.
  await vi.waitFor(() => expect(launched).toHaveLength(2))
  expect(launched).toEqual([
    'externalNonBrowserApplication XHSdiscover://item/7',
    'externalApplication https://www.xiaohongshu.com/discovery/item/7',
  ])
})

test('every request for a device is answered, and most are refused', async () => {
  const { logic } = await open({ url: 'https://first.cn/x' })
  // The page moves on, yet the handler is still told the address that was opened first, as `kinds`
  // shows below.
  logic.onNavigationRequest('https://second.cn')
  const ask = async (...types: string[]) => {
    const request = {
      types,
      origin: 'https://first.cn',
      grant: vi.fn(async () => {}),
      deny: vi.fn(async () => {}),
    }
    await logic.onMediaRequest(request)
    // Grants first, then refusals: exactly one of the two has to be 1, or the page would be left
    // without an answer or get two.
    return [request.grant.mock.calls.length, request.deny.mock.calls.length]
  }
  // Without a handler there is nobody to ask, so the answer is no.
  expect(await ask('camera')).toEqual([0, 1])
  const kinds: string[] = []
  WebViewPermissionRequestRegistry.handler = async ({ grant, openedUrl }, kind) => {
    kinds.push(`${kind} ${openedUrl}`)
    await grant()
  }
  expect(await ask(' camera ', 'microphone', '')).toEqual([1, 0])
  // One unknown type refuses the whole request, and so does an empty list; the handler isn't
  // asked, which is why `kinds` has a single entry.
  expect(await ask('camera', 'midi')).toEqual([0, 1])
  expect(await ask()).toEqual([0, 1])
  expect(kinds).toEqual(['cameraAndMicrophone https://first.cn/x'])
  // A handler that fails before it answers counts as a refusal.
  WebViewPermissionRequestRegistry.handler = async () => {
    throw new Error('lost')
  }
  expect(await ask('microphone')).toEqual([0, 1])
})

// An empty list of types is taken as images, and one image type among others is enough, whatever
// its case or spaces. With a PDF alone, or for saving, there is no strategy.
test.each([
  ['open', [], false, 'pickSingleImage'],
  ['open', ['.PDF', ' .PNG'], true, 'captureImage'],
  ['openMultiple', ['image/*'], false, 'pickMultiImage'],
  ['open', ['application/pdf'], false, 'unsupported'],
  ['save', ['image/png'], false, 'unsupported'],
] as const)('a file input (%s, %j, capture %s) gets %s', (mode, acceptTypes, isCaptureEnabled, strategy) => {
  expect(resolveAndroidWebViewFileSelectionStrategy({ mode, acceptTypes, isCaptureEnabled })).toBe(strategy)
})
