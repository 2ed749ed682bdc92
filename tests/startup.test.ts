import { buffer } from 'node:stream/consumers'
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { ImService } from '../sandbox/im/im_service'
import { AppVersions } from '../sandbox/system/app_versions'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { useTown } from './support/town'

const town = useTown()

/** The back end's paths that the phone calls from now on. */
function callsOf(phone: Page): string[] {
  const calls: string[] = []
  phone.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (pathname.startsWith('/api/')) calls.push(pathname.replace(/^.*\//, ''))
  })
  return calls
}

// A dialog on its way out still has its buttons.
const tap = (phone: Page, name: string) => phone.getByRole('button', { name, exact: true }).last().tap()
const loginPage = onTop('/auth')

test('a first start asks for consent before anything is sent, and the next one goes straight on', async () => {
  const phone = await town.phone()
  await phone.getByText('欢迎来到玩伴').waitFor()
  const calls = callsOf(phone)
  await phone.reload()
  await phone.getByText('欢迎来到玩伴').waitFor()

  await tap(phone, '《隐私政策》')
  await phone.frameLocator('iframe').getByRole('heading', { name: '隐私政策' }).waitFor()
  await phone.goBack()
  await tap(phone, '拒绝')
  await phone.getByText('很遗憾我们无法为您提供服务').waitFor()
  expect(calls).toEqual([])

  await tap(phone, '同意并继续')
  await phone.waitForSelector(loginPage)
  expect(calls.slice(0, 2)).toEqual(['com.norv.veltrano', 'check-update'])

  await phone.reload()
  await phone.waitForSelector(loginPage)
  expect(await phone.getByText('欢迎来到玩伴').count()).toBe(0)
})

test('a web page that moves by itself leaves the back key in order', async () => {
  const phone = await town.phone()
  const frame = phone.frameLocator('iframe')
  await tap(phone, '《用户协议》')
  for (const [path, title] of [
    ['/customerService', '你好，有什么可以帮你？'],
    ['/payAgreement', '用户提现规则'],
  ] as const) {
    await frame.locator('body').evaluate((_, to) => {
      location.href = to
    }, path)
    await frame.getByRole('heading', { name: title }).waitFor()
  }
  await tap(phone, '关闭')
  await tap(phone, '《隐私政策》')
  await frame.getByRole('heading', { name: '隐私政策' }).waitFor()
  await phone.goBack()
  await tap(phone, '同意')
  await phone.waitForSelector(loginPage)
})

test('a link that leads nowhere, or back to the app, starts no second app inside it', async () => {
  for (const path of ['/nothing/here', '/']) {
    const phone = await town.phone()
    town.expectErrors(/404 \(Not Found\)/)
    await phone.route('**/userAgreement/**', (route) =>
      route.fulfill({ status: 302, headers: { Location: path } }),
    )
    await tap(phone, '《用户协议》')
    await phone.frameLocator('iframe').getByText('页面不存在').waitFor()
  }
})

test('a page that forbids frames can be opened in the browser', async () => {
  const phone = await town.phone()
  town.expectErrors(/in a frame/)
  await phone.route('**/userAgreement/**', (route) =>
    route.fulfill({ headers: { 'X-Frame-Options': 'DENY' } }),
  )
  await tap(phone, '《用户协议》')
  const outside = phone.waitForEvent('popup')
  await tap(phone, '浏览器打开')
  await (await outside).waitForURL('**/userAgreement/**')
})

test('who declines twice leaves the app', async () => {
  const phone = await town.phone()
  await tap(phone, '拒绝')
  await phone.getByText('很遗憾我们无法为您提供服务').waitFor()
  await tap(phone, '拒绝')
  await phone.waitForURL('about:blank')
})

test('a phone can install the app, which then begins anew for who declines twice', async () => {
  const phone = await town.phone()
  const device = await phone.context().newCDPSession(phone)
  const { installabilityErrors } = await device.send('Page.getInstallabilityErrors')
  // The test's windows are private ones.
  expect(installabilityErrors.filter(({ errorId }) => errorId !== 'in-incognito')).toEqual([])
  await phone.evaluate(() => {
    const { matchMedia } = window
    window.matchMedia = (query) => matchMedia(query.replace('(display-mode: standalone)', 'all'))
  })
  await tap(phone, '拒绝')
  const leaving = phone.waitForEvent('load')
  await tap(phone, '拒绝')
  await leaving
  await phone.getByText('欢迎来到玩伴').waitFor()
})

test('without the configuration the app starts all the same', async () => {
  const phone = await town.phone()
  town.expectErrors(/app-config|startup prerequisite request failed/)
  const calls = callsOf(phone)
  await phone.route('**/app-config/**', (route) => route.abort())
  await tap(phone, '同意')
  await phone.waitForSelector(loginPage)
  expect(calls).not.toContain('check-update')
  // The app goes on asking for the configuration. With it, the sign-in by one tap opens.
  await phone.unroute('**/app-config/**')
  await phone.tap(at('auth_one_click_button'))
  await phone.tap(at('operator_confirm'))
  await phone.waitForSelector(onTop('/auth/profile-setup'))
})

test('who was signed out meanwhile reads so before the login page opens', async () => {
  const phone = await town.resident()
  town.expectErrors(/startup prerequisite request failed/)
  await phone.route('**/app-config/**', (route) => route.fulfill({ json: { code: 401, msg: '' } }))
  await phone.reload()
  await phone.getByText('登录已失效').waitFor()
  await atRest(phone)
  await tap(phone, '确定')
  await phone.waitForSelector(loginPage)
})

test('whose line loses the first files is asked to try again', async () => {
  const phone = await town.phone()
  town.expectErrors(/ERR_FAILED/)
  for (const file of ['**/start-*.js', '**/start-*.css']) {
    const lose = async (route: Route) => {
      await phone.waitForTimeout(1_000)
      await route.abort()
    }
    await phone.route(file, lose, { times: 1 })
    await phone.reload()
    await tap(phone, '加载失败，请点击重试')
    await phone.getByText('加载失败').waitFor({ state: 'detached' })
    await phone.getByText('欢迎来到玩伴').waitFor()
  }

  // The styles are lost before the rest of the page has come.
  await phone.route('**/start-*.css', (route) => route.abort())
  await phone.route(phone.url(), async (route) => {
    const response = await route.fetch()
    const body = (await response.text()).replace('<template', '<script src="/slow.js"></script><template')
    await route.fulfill({ response, body })
  })
  await phone.route('**/slow.js', async (route) => {
    await phone.waitForTimeout(500)
    await route.fulfill({ contentType: 'text/javascript', body: '' })
  })
  await phone.reload()
  await phone.getByText('加载失败，请点击重试').waitFor()
})

test('an older browser gets the functions that it lacks, and one that lacks more says that it is too old', async () => {
  const phone = await town.phone()
  const results = () =>
    phone.evaluate(() => {
      const upload = new AbortController()
      const signal = AbortSignal.any([upload.signal, new AbortController().signal])
      upload.abort('cancelled')
      return [
        [signal.reason, AbortSignal.any([AbortSignal.abort('before')]).reason],
        ['http://a', '/a', ''].map((url) => [URL.canParse(url), URL.canParse(url, 'http://b')]),
        [[3, 1, 2].toSorted(), [3, 1, 2].toSorted((a, b) => b - a), [3, 1, 2].toReversed()],
        [[3, 1, 2].toSpliced(1, 1, 8, 9), [3, 1, 2].with(-1, 9)],
      ]
    })
  const expected = await results()
  await phone.addInitScript(() => {
    Reflect.deleteProperty(URL, 'canParse')
    Reflect.deleteProperty(AbortSignal, 'any')
    for (const name of ['toSorted', 'toReversed', 'toSpliced', 'with'])
      Reflect.deleteProperty(Array.prototype, name)
  })
  await phone.reload()
  await phone.getByText('欢迎来到玩伴').waitFor()
  expect(await results()).toEqual(expected)

  await phone.addInitScript(() => Reflect.deleteProperty(window, 'OffscreenCanvas'))
  const calls = callsOf(phone)
  await phone.reload()
  await phone.getByText('手机的浏览器版本过低，请更新系统或浏览器后再打开').waitFor()
  expect(await phone.locator('body > *').count()).toBe(2)
  expect(calls).toEqual([])
})

test('the first answers of the home are asked for with the configuration, once', async () => {
  const phone = await town.resident()
  const calls = callsOf(phone)
  await phone.reload()
  await phone.waitForSelector('[data-key="home_recommend_grid_2"] > *')
  const first = ['com.norv.veltrano', 'hot-feed', 'home-skills', 'spotlight-companion']
  await expect.poll(() => calls.slice(0, 5)).toEqual([...first, 'check-update'])
  expect(calls.filter((call) => first.includes(call))).toEqual(first)
})

test('whose line loses code on the way to the home is still reached by others', async () => {
  const phone = await town.resident()
  town.expectErrors(/ERR_FAILED/)
  const im = town.sandbox.service(ImService)
  for (const code of [/\/services-[^/]*\.js$/, /\/local_im_sdk-[^/]*\.js$/]) {
    await phone.route(code, (route) => route.abort())
    await phone.reload()
    await phone.waitForSelector(onTop('/home'))
    // By then the start has made its own two tries to connect.
    await phone.waitForTimeout(2_000)
    expect(im.isOnline(phone.userId)).toBe(false)
    await phone.unroute(code)
    await expect.poll(() => im.isOnline(phone.userId)).toBe(true)
  }
})

test('a web page that the home leads to at once may still ask for the camera', async () => {
  const phone = await town.resident()
  let arrive = () => {}
  const arrived = new Promise<void>((done) => {
    arrive = done
  })
  await phone.route(/\/system_services-[^/]*\.js$/, async (route) => {
    await arrived
    await route.continue()
  })
  await phone.reload()
  await phone.locator('[data-key^="recommend_card_BANNER"]').first().tap()
  const frame = phone.frameLocator('iframe:not([hidden])')
  await frame.getByRole('heading', { name: '周六一起开黑' }).waitFor()
  await frame.locator('body').evaluate(() => {
    location.href = '/activity/device-check'
  })
  await frame.getByRole('button', { name: '开始检测' }).tap()
  await phone.waitForTimeout(500)
  arrive()
  await frame.getByText('麦克风和摄像头都正常').waitFor()
})

test('an update that must be installed holds the app; any other can wait', async () => {
  const versions = town.sandbox.service(AppVersions)
  versions.publish({ latestVersionCode: 99, latestVersionName: '2.0.0', forceUpdate: true })
  const phone = await town.phone()
  town.expectErrors(/ERR_FAILED/)
  const dialog = /\/app_version_update_dialog-[^/]*\.js$/
  await phone.route(dialog, (route) => route.abort())
  await tap(phone, '同意')
  await phone.getByText('启动初始化失败').waitFor()
  await phone.unroute(dialog)
  await tap(phone, '重试')
  await phone.getByText('发现新版本').waitFor()
  await phone.goBack()
  await phone.keyboard.press('Escape')
  await phone.waitForTimeout(500)
  expect(await phone.getByText('发现新版本').isVisible()).toBe(true)
  expect(await phone.getByRole('button', { name: '稍后再说' }).count()).toBe(0)

  const saved = phone.waitForEvent('download')
  await tap(phone, '立即更新')
  const file = await buffer(await (await saved).createReadStream())
  expect(file.equals(versions.package.bytes)).toBe(true)
  await phone.getByRole('button', { name: '点击安装' }).waitFor()

  versions.publish({ forceUpdate: false })
  await phone.reload()
  await tap(phone, '稍后再说')
  await phone.waitForSelector(loginPage)
  versions.publish({ latestVersionCode: 1 })
})

test('an error that nobody caught is told to the next start, once', async () => {
  const phone = await town.phone()
  town.expectErrors(/no seat left/)
  const told: string[] = []
  phone.on('console', (message) => /检测到上次异常退出/.test(message.text()) && told.push(message.text()))
  await phone.getByText('欢迎来到玩伴').waitFor()
  await phone.evaluate(() => {
    setTimeout(() => {
      throw new Error('no seat left')
    })
  })
  await phone.waitForTimeout(500)
  for (let start = 0; start < 2; start++) {
    await phone.reload()
    await phone.getByText('欢迎来到玩伴').waitFor()
  }
  expect(told).toEqual([expect.stringContaining('message=Error: no seat left, appVersion=1.0.0')])
})
