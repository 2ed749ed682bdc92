import { mkdirSync } from 'node:fs'
import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, inject } from 'vitest'
import { type Account, Accounts } from '../../sandbox/accounts/accounts'
import { residents } from '../../sandbox/accounts/people'
import { withOrigin } from '../../sandbox/core/own_files'
import type { Sandbox } from '../../sandbox/core/sandbox'
import { builtApp, serve } from '../../sandbox/serve'
import { isBefore, useBrowser } from './browser'
import { onTop } from './find'
import { forgetToasts, noteToasts } from './toasts'

/** The phone of somebody who is signed in there. */
export type Resident = Page & { readonly userId: string }

/**
 * A running app with a back end of its own, and phones that open it.
 *
 *   const town = useTown()
 *
 *   test('a gift reaches the other', async () => {
 *     const [ann, bo] = await Promise.all([town.resident(), town.resident()])
 *     town.sandbox.service(Diamonds).add(ann.userId, 500)
 *     await openLink(ann, '/wallet/diamond')
 *     await bo.getByText('送给你').waitFor()
 *   })
 */
export interface Town {
  /** Another one at each call, signed in and at home: a companion with skills and savings. The port is that of a line. */
  resident(port?: number): Promise<Resident>
  /** The same for somebody who has just come, and has nothing yet. */
  newcomer(fields?: Partial<Account>): Promise<Resident>
  /**
   * A new phone with the app open, for what comes before the sign-in: at the first or the second of the addresses that
   * `npm start` prints, any other at one by its name. One that a test opened goes when the test ends; one from
   * `beforeAll` stays.
   */
  phone(name?: string, port?: number): Promise<Page>
  readonly port: number
  /** The back end itself, to arrange what a journey starts from: `town.sandbox.service(Accounts)`. */
  readonly sandbox: Sandbox
  /** Waits for a line that the back end prints, such as an SMS code, and gives what the pattern's groups caught. */
  printed(pattern: RegExp): Promise<readonly string[]>
  /** Errors in a page's console fail the test, but for those it expects. */
  expectErrors(pattern: RegExp): void
}

/** On a busy machine the back end may answer later than the app waits for it before it starts. */
const startedAlone = /startup prerequisite request failed.*no end within/s

type Origins = Exclude<NonNullable<BrowserContextOptions['storageState']>, string>['origins']

interface Phone {
  readonly name: string
  readonly context: BrowserContext
}

const hosts: Readonly<Record<string, string>> = { a: 'localhost', b: '127.0.0.1' }

/** Call at the top of a journey's file. The folder is that of another build of the app. */
export function useTown(folder?: string): Town {
  const lines: string[] = []
  const errors: string[] = []
  let expected: RegExp[] = []
  let phones: Phone[] = []
  let older = 0
  let residentCount = 0
  let running: Awaited<ReturnType<typeof serve>>

  beforeAll(async () => {
    running = await serve({
      app: builtApp(folder ?? inject('app')),
      print: (line) => lines.push(line),
    })
  })
  beforeEach(() => {
    older = phones.length
    expected = [startedAlone]
    forgetToasts()
  })
  afterEach(async ({ task }) => {
    const faults = errors.splice(0).filter((error) => !expected.some((pattern) => pattern.test(error)))
    if (faults.length > 0 || task.result?.state === 'fail') await picture(phones, task.name)
    const [kept, gone] = [phones.slice(0, older), phones.slice(older)]
    phones = kept
    await Promise.all(gone.map(({ context }) => context.close()))
    if (faults.length > 0) throw new Error(`The page reported errors:\n${faults.join('\n')}`)
  })
  afterAll(() => running?.close())
  // The phones' windows close before the back end does: what is set up later ends first.
  const newContext = useBrowser()

  async function open(name: string, origin: string, origins: Origins = []): Promise<Page> {
    const context = await newContext({ ...phoneKind, storageState: { cookies: [], origins } })
    phones.push({ name, context })
    context.on('weberror', (error) => errors.push(`${name}: ${error.error().stack}`))
    // An older browser tells a page that is being left that its requests have failed.
    const toldOnLeaving = isBefore(122, context) ? /Failed to fetch|connectionError|网络异常/ : undefined
    context.on('console', (message) => {
      const text = message.text()
      if (message.type() !== 'error' || toldOnLeaving?.test(text)) return
      errors.push(`${name}: ${text} (${message.location().url})`)
    })
    await noteToasts(context)
    const page = await context.newPage()
    await allowWakeLock(page)
    await page.goto(`${origin}/`)
    return page
  }

  async function signedIn(account: Account, port = running.port): Promise<Resident> {
    const accounts = running.sandbox.service(Accounts)
    const origin = `http://localhost:${port}`
    const phone = await open(account.nickname, origin, [
      { origin, localStorage: sessionOf(accounts, account, origin) },
    ])
    await phone.waitForSelector(onTop('/home'))
    return Object.assign(phone, { userId: account.userId })
  }

  return {
    get port() {
      return running.port
    },
    get sandbox() {
      return running.sandbox
    },
    phone: (name = 'a', port = running.port) =>
      open(name, `http://${hosts[name] ?? `${name}.localhost`}:${port}`),
    async resident(port) {
      // From the last one on: who signs in by hand begins with the first.
      const mobile = residents.at(--residentCount)?.mobile ?? ''
      const account = running.sandbox.service(Accounts).findBy('mobile', mobile)
      if (!account) throw new Error('Everybody has a phone already: let the tests of this file share some')
      return signedIn(account, port)
    },
    newcomer: async (fields) =>
      signedIn(running.sandbox.service(Accounts).create({ ...newcomer, ...fields })),
    async printed(pattern) {
      for (const end = Date.now() + 60_000; Date.now() < end; ) {
        const at = lines.findIndex((line) => pattern.test(line))
        // A line is given once, so that a second code isn't mistaken for the first.
        if (at >= 0) return pattern.exec(lines.splice(at, 1)[0] ?? '')?.slice(1) ?? []
        await new Promise((wait) => setTimeout(wait, 20))
      }
      throw new Error(`The back end printed no line like ${pattern}. It printed:\n${lines.join('\n')}`)
    },
    expectErrors(pattern) {
      expected.push(pattern)
    },
  }
}

export const phoneKind = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  deviceScaleFactor: 2,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
} as const

export const newcomer: Partial<Account> = {
  nickname: '新来的小鹿',
  avatar: '/media/faces/1.webp',
  gender: 'FEMALE',
  birthDate: '2000-01-01',
  newUser: false,
  needCompleteProfile: false,
}

/** Outside tests every page may keep the screen on. Playwright's own way would refuse all other permissions. */
async function allowWakeLock(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  const { targetInfo } = await session.send('Target.getTargetInfo')
  await session.send('Browser.setPermission', {
    permission: { name: 'screen-wake-lock' },
    setting: 'granted',
    browserContextId: targetInfo.browserContextId,
  })
}

/** What the app has stored once the user has agreed and signed in. */
export function sessionOf(accounts: Accounts, account: Account, origin: string) {
  const deviceId = `device-${account.userId}`
  const user = accounts.profile(account.userId, accounts.signIn(account, deviceId))
  const stored = {
    veltrano_privacy_accepted_v1: 'true',
    lib_base_device_id_v2: deviceId,
    lib_base_device_id_type_v2: 'ANDROID_ID',
    veltrano_user_resp_v1: withOrigin(JSON.stringify(user), origin),
  }
  return Object.entries(stored).map(([name, value]) => ({ name, value }))
}

/** Shows afterwards what the phones showed when a test failed. */
async function picture(phones: readonly Phone[], test: string): Promise<void> {
  mkdirSync('.test', { recursive: true })
  for (const { name, context } of phones) {
    for (const [at, page] of context.pages().entries()) {
      const path = `.test/${test.replace(/[^\p{L}\p{N}]+/gu, '_')}-${name}${at || ''}.png`
      await page.screenshot({ path, timeout: 5_000 }).then(
        () => console.error(`screenshot: ${path}`),
        () => {},
      )
    }
  }
}
