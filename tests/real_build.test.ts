/*
 * Builds the app for a real back end and opens it in a browser, to show which modules the bundle
 * holds and what its pages say when outside services can't be reached. The back end has to listen
 * before the build, since its port goes into the app; the pages come from a server of their own,
 * whose port the back end is told. The browser test aborts each request to a host other than
 * localhost and notes the host, so that it can compare who was asked at which point.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { builtApp, serve } from '../sandbox/serve'
import { buildApp } from '../scripts/build_app.mjs'
import { folderBeside } from '../scripts/folder_beside.mjs'
import { useBrowser } from './support/browser'
import { at, onTop } from './support/find'
import { noteToasts, readToast, untilToastIsGone } from './support/toasts'

const folder = folderBeside('dist/real')
const lines: string[] = []
const newContext = useBrowser()
/** The app lies on another address than its back end. */
const pages = createServer(builtApp(folder))
/**
 * The address holds a port only once the server listens, so this must not be called before
 * beforeAll has awaited that.
 */
const portOf = (server: typeof pages) => (server.address() as AddressInfo).port
let backEnd: Awaited<ReturnType<typeof serve>>
let built: Awaited<ReturnType<typeof buildApp>>

beforeAll(async () => {
  await new Promise<void>((done) => pages.listen(0, '127.0.0.1', done))
  backEnd = await serve({
    // This server answers 404 where the app would be, so the pages can only come from the other
    // one.
    app: (_, response) => response.writeHead(404).end(),
    otherPorts: [portOf(pages)],
    print: (line) => lines.push(line),
  })
  built = await buildApp(folder, { services: 'real', apiOrigin: `http://localhost:${backEnd.port}` })
})
afterAll(() => {
  backEnd?.close()
  pages.close()
})

/** Where the official services are. */
const chat = /\.rong-edge\.com$/
const sound = /\.(agora\.io|sd-rtn\.com)$/
/** What stands in for them here. */
const standIns = /\/src\/platform\/(im\/local|rtc\/local|outside_app|one_click\/.*\.tsx|face_check\/.*\.tsx)/

test('a build for a real back end holds none of the stand-ins, and the sandbox no official kit', async () => {
  const modulesOf = ({ output }: typeof built) =>
    output.flatMap((file) => (file.type === 'chunk' ? Object.entries(file.modules) : []))
  // The bundler lists a module also when nothing of its code was kept. A renderedLength of 0 means
  // just that, so such a module doesn't count as used.
  const used = (build: typeof built, modules: RegExp) =>
    modulesOf(build).filter(([id, { renderedLength }]) => renderedLength > 0 && modules.test(id)).length
  const sandbox = await buildApp(folderBeside('dist/stand_ins'))
  const kits = /node_modules\/(agora|@agora|@rongcloud)/
  expect([used(built, standIns), used(sandbox, kits)]).toEqual([0, 0])
  // These counts guard the zeros above: a pattern that fits no path at all would give 0 there,
  // too.
  expect([used(built, kits), used(sandbox, standIns)].every((count) => count > 0)).toBe(true)
})

test('where no official service answers, every page for a real back end still says what is the matter', async () => {
  const mobile = '13800000005'
  const context = await newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
  })
  const errors: Error[] = []
  const asked = new Set<string>()
  context.on('weberror', (error) => errors.push(error.error()))
  await context.route(
    ({ hostname }) => hostname !== 'localhost',
    (route) => {
      // A set keeps each host once, however often the app tries it again.
      asked.add(new URL(route.request().url()).hostname)
      return route.abort()
    },
  )
  await noteToasts(context)
  const phone = await context.newPage()
  await phone.goto(`http://localhost:${portOf(pages)}/`)
  await phone.getByRole('button', { name: '同意', exact: true }).tap()
  await phone.tap(at('auth_wechat_button'))
  await phone.tap(at('auth_agreement_confirm'))
  await readToast(phone, '当前设备未安装微信')
  // The button is still in the document but within an inert part, so it takes neither taps nor
  // focus.
  expect(await phone.locator(`[inert] ${at('auth_one_click_button')}`).count()).toBe(1)

  await phone.tap(at('auth_mobile_login_button'))
  await phone.fill(at('mobile_login_mobile_input'), mobile)
  await phone.tap(at('mobile_login_primary_button'))
  // The code is read from what the back end prints: the number followed by “：验证码 1234” gives 1234.
  // As long as there is no such line the result is undefined, and the poll goes on.
  const sentCode = () => new RegExp(`${mobile}：验证码 (\\d{4})`).exec(lines.join())?.[1]
  await expect.poll(sentCode).toBeDefined()
  await phone.fill(at('mobile_login_code_input'), sentCode()!)
  await phone.waitForSelector(onTop('/home'))
  // A picture that has not loaded, or has failed to, has a naturalWidth of 0, so an img element
  // alone doesn't count.
  const picturesShown = () =>
    phone
      .locator('[data-key^=home_recommend_grid] img')
      .evaluateAll(
        (pictures) => pictures.filter((picture) => (picture as HTMLImageElement).naturalWidth > 0).length,
      )
  await expect.poll(picturesShown).toBeGreaterThan(2)
  await phone.tap(at('bottom_tab_聊天'))
  await phone.getByText('正在连接聊天服务').waitFor()

  await phone.tap(at('bottom_tab_我的'))
  await phone.getByText('钻石').tap()
  // On a quick machine the sign-in's own toast may still be there.
  await untilToastIsGone(phone)
  await phone.tap(at('diamond_wallet_submit_button'))
  await readToast(phone, '当前设备未安装微信')
  await phone.goBack()

  // Checked before a room is opened: until here only chat hosts may have been asked for. The sound
  // hosts are allowed in the check after the room.
  expect([...asked].filter((host) => !chat.test(host))).toEqual([])
  await phone.tap(at('bottom_tab_语音房'))
  await phone.getByText('晚安电台').tap()
  const room = phone.locator(onTop('/live-room'))
  await room.getByText('北川').first().waitFor()
  await room.getByText('语音连接异常').waitFor()
  expect([...asked].filter((host) => !chat.test(host) && !sound.test(host))).toEqual([])
  expect(errors).toEqual([])
})
