import { afterAll, beforeAll, expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import type { PickImages } from '../src/platform/image_picker/image_picker'
import type { IframeWebView } from '../src/platform/web_view/iframe_web_view'
import { useTown } from './support/town'
import { useWorkbench, type Window } from './support/workbench'

declare const view: IframeWebView
declare const pickImages: PickImages
declare const shown: { consent: boolean; title: string; messages: string[] }

const town = useTown()
const workbench = useWorkbench()
let bench: Window
beforeAll(async () => {
  bench = await workbench.open()
})
afterAll(() => bench?.page.close())

const webPage = (path: string) => `http://localhost:${town.sandbox.webPort}${path}`

/** Opens the page as the app does, and remembers what it tells. */
async function open(path: string) {
  await bench.reload()
  await bench.use<object, unknown>('/src/platform/image_picker/image_picker.ts', (module) =>
    Object.assign(globalThis, module),
  )
  await bench.use<{ IframeWebView: typeof IframeWebView }, void, string>(
    '/src/platform/web_view/iframe_web_view.ts',
    (module, url) => {
      const shown = { consent: false, title: '', messages: [] as string[] }
      const view = new module.IframeWebView({
        onNavigationRequest: (to) => (to.startsWith('http') ? 'navigate' : 'prevent'),
        onPageFinished: (_, title) => {
          shown.title = title
        },
        onProgress() {},
        onResourceError() {},
        onMessage: (text) => void shown.messages.push(text),
        onMediaRequest: (request) => void (shown.consent ? request.grant() : request.deny()),
        onFileRequest: () => pickImages(),
      })
      Object.assign(globalThis, { view, shown })
      view.show(document.body)
      view.load(url)
    },
    webPage(path),
  )
  // Until then the frame holds an empty page, which has a body, too.
  await bench.page.waitForFunction(() => shown.title !== '')
  return bench.page.frameLocator('iframe:not([hidden])')
}

test("its links leave the browser's history to the app, and it goes back by itself", async () => {
  const frame = await open('/userAgreement/com.norv.veltrano')
  const steps = () => bench.page.evaluate(() => history.length)
  const before = await steps()
  await frame.getByText('《隐私政策》').click()
  await frame.getByRole('heading', { name: '隐私政策' }).waitFor()
  expect(await bench.page.evaluate(() => view.canGoBack)).toBe(true)
  expect(await steps()).toBe(before)
  await bench.page.evaluate(() => view.goBack())
  await frame.getByRole('heading', { name: '用户协议' }).waitFor()
  await expect
    .poll(() => bench.page.evaluate(() => [view.canGoBack, shown.title]))
    .toEqual([false, '用户协议'])
})

test('a page knows the user by the cookie, which stays with this phone', async () => {
  const accounts = town.sandbox.service(Accounts)
  const [user] = accounts.all()
  const { token } = accounts.signIn(user!, 'phone')
  await bench.use<typeof import('../src/platform/web_view/cookie_store'), unknown, string>(
    '/src/platform/web_view/cookie_store.ts',
    ({ browserCookies }, value) =>
      browserCookies.setCookie({ name: 'vt_app_token', value, domain: 'localhost', path: '/' }),
    token,
  )
  const frame = await open('/activity/party-night')
  await frame.getByRole('heading', { name: `${user?.nickname}，周六一起开黑` }).waitFor()
  const before = Number(await frame.locator('#count').textContent())
  await bench.page.route('**/party-night/guests', (route) => route.abort(), { times: 1 })
  await frame.getByRole('button', { name: '我要报名' }).click()
  await frame.getByRole('button', { name: '没有成功，再试一次' }).click()
  await frame.getByRole('button', { name: '已报名，周六见' }).waitFor()
  await frame.getByRole('button', { name: '下次再说' }).click()
  await expect.poll(() => bench.page.evaluate(() => shown.messages)).toEqual(['close'])

  await bench.page.goto(webPage('/activity/party-night').replace('localhost', '127.0.0.1'))
  await bench.page.getByRole('button', { name: '登录后即可报名' }).waitFor()
  expect(await bench.page.locator('#count').textContent()).toBe(String(before + 1))
  await bench.page.goBack()
})

test('a token stands in the cookie as it is, but for what no cookie can hold', async () => {
  const printable = String.fromCharCode(...Array.from({ length: 95 }, (_, at) => 32 + at))
  const cookies = await bench.use<typeof import('../src/platform/web_view/cookie_store'), string, string>(
    '/src/platform/web_view/cookie_store.ts',
    async ({ browserCookies }, value) => {
      await browserCookies.setCookie({ name: 'token', value, domain: 'localhost', path: '/' })
      return document.cookie
    },
    `${printable}玩\n`,
  )
  const held = printable.replace(/[ ",;\\]/g, encodeURIComponent)
  expect(cookies.split('; ')).toContain(`token=${held}%E7%8E%A9%0A`)
})

test('a page gets the devices only once the user agrees', async () => {
  const frame = await open('/activity/device-check')
  const native = await frame
    .locator('body')
    .evaluate(() =>
      MediaDevices.prototype.getUserMedia
        .call(navigator.mediaDevices, { audio: true })
        .catch((error) => error.name),
    )
  expect(native).toBe('NotAllowedError')
  await frame.getByRole('button', { name: '开始检测' }).click()
  await frame.getByText('没有获得权限').waitFor()
  await bench.page.evaluate(() => {
    shown.consent = true
  })
  await frame.getByRole('button', { name: '开始检测' }).click()
  await frame.getByText('麦克风和摄像头都正常').waitFor()
  await bench.page.evaluate(() => view.close())
  expect(await bench.page.evaluate(() => globalThis.length)).toBe(0)
})

test('a file input gets photos from the app', async () => {
  const frame = await open('/activity/device-check')
  await frame.locator('body').evaluate((body) => {
    body.innerHTML = '<input type="file" accept="image/png" onchange="document.title = this.files[0].name">'
  })
  const chooser = bench.page.waitForEvent('filechooser')
  await frame.locator('input').click()
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: Buffer.from('photo') })
  await expect.poll(() => frame.locator('body').evaluate(() => document.title)).toBe('me.png')
})
