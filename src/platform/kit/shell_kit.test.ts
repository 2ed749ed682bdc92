import { afterEach, expect, test, vi } from 'vitest'
import { KitError, KitMissingError } from './kit'
import { shellKit } from './shell_kit'
import type { ShellCall, ShellMessage, ShellPort } from './shell_protocol'

/** A shell that answers each call as the test says. */
function useShell(answer: (call: ShellCall, file?: ArrayBuffer) => object) {
  let file: ArrayBuffer | undefined
  const port: ShellPort = {
    onmessage: null,
    postMessage(message) {
      if (message instanceof ArrayBuffer) {
        file = message
        return
      }
      const call: ShellCall = JSON.parse(message)
      tell({ id: call.id, ...answer(call, file) })
    },
  }
  const tell = (message: ShellMessage) => port.onmessage?.({ data: JSON.stringify(message) })
  vi.stubGlobal('appShell', port)
  return tell
}
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a kit of the shell is called, answers, fails and tells of events as one in the page would', async () => {
  const calls: unknown[] = []
  const tell = useShell(({ kit, method, args }) => {
    calls.push([kit, method, ...args])
    if (method === 'registerApp') return { answer: true }
    if (method === 'isInstalled') return { error: { code: 'missing' } }
    return { error: { code: '7', message: 'busy' } }
  })
  const wechat = shellKit('wechat')
  const events: unknown[] = []
  // Signing in and paying each make such a kit, and both hear its events.
  for (const each of [wechat, shellKit('wechat')]) each.events.listen((event) => events.push(event))
  expect(await wechat.registerApp('wx')).toBe(true)
  expect(calls).toEqual([['wechat', 'registerApp', 'wx']])
  await expect(wechat.isInstalled()).rejects.toThrow(KitMissingError)
  const failure = await wechat.sendAuth({ scope: 's', state: 't' }).catch((error) => error)
  expect(failure).toEqual(new KitError('7', 'busy'))
  tell({ kit: 'wechat', event: { type: 'auth', errCode: 0 } })
  tell({ kit: 'qq', event: { type: 'login', ret: 0 } })
  expect(events).toEqual([
    { type: 'auth', errCode: 0 },
    { type: 'auth', errCode: 0 },
  ])
})

test('an update goes to the shell as a file; without one the browser has its own way', async () => {
  const inBrowser = { requestInstallPermission: async () => true, install: vi.fn(async () => 'packageSaved') }
  const installer = shellKit('installer', inBrowser as never)
  const file = new Blob(['new version'])
  expect(await installer.install(file, 'a.apk')).toBe('packageSaved')
  expect(inBrowser.install).toHaveBeenCalledWith(file, 'a.apk')

  let received = ''
  useShell(({ args }, bytes) => {
    received = `${args} ${new TextDecoder().decode(bytes)}`
    return { answer: 'installerOpened' }
  })
  expect(await installer.install(file, 'a.apk')).toBe('installerOpened')
  expect(received).toBe(',a.apk new version')
})

test('a shell that says nothing about its device doesn’t keep the app from starting', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('appShell', { postMessage() {} })
  const info = { appName: '玩伴' }
  const told = shellKit('device', { getPackageInfo: async () => info } as never).getPackageInfo()
  await vi.advanceTimersByTimeAsync(1000)
  expect(await told).toBe(info)
})
