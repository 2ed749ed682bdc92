import { expect, test } from 'vitest'
import type * as Files from '../src/platform/files/browser_file_store'
import type * as Texts from '../src/platform/preferences/preferences'
import type * as Secrets from '../src/platform/secure_store/browser_secure_store'
import { useWorkbench, type Window } from './support/workbench'

const bench = useWorkbench()

const files = <Result, Argument = undefined>(
  window: Window,
  work: (module: typeof Files, argument: Argument) => Promise<Result>,
  argument?: Argument,
) => window.use('/src/platform/files/browser_file_store.ts', work, argument)
const secrets = <Result>(window: Window, work: (module: typeof Secrets) => Promise<Result>) =>
  window.use('/src/platform/secure_store/browser_secure_store.ts', work)

test('two windows write to one file and lose nothing, and a reload finds it all', async () => {
  const windows = [await bench.open(), await bench.open()] as const
  const append = (window: Window, mark: string) =>
    files(
      window,
      async ({ fileStore }, text) => {
        for (let i = 0; i < 100; i++) await fileStore.append('/log/today.log', text)
      },
      mark,
    )
  await Promise.all([append(windows[0], 'a'), append(windows[1], '余')])
  await windows[0].reload()
  const found = await files(windows[0], async ({ fileStore }) => {
    await fileStore.write('/log/0.log', 'first')
    await fileStore.write('/logs/other', 'x')
    const text = await (await fileStore.read('/log/today.log'))?.text()
    return { text: [...(text ?? '')].sort().join(''), list: await fileStore.list('/log') }
  })
  expect(found.text).toBe('a'.repeat(100) + '余'.repeat(100))
  expect(found.list.map(({ path, size }) => [path, size])).toEqual([
    ['/log/0.log', 5],
    ['/log/today.log', 400],
  ])
})

test('files go on after the browser has closed their database', async () => {
  const window = await bench.open()
  const read = () => files(window, async ({ fileStore }) => (await fileStore.read('/a.txt'))?.text())
  await files(window, ({ fileStore }) => fileStore.write('/a.txt', 'a'))
  await window.page.evaluate(async () => {
    const gone = indexedDB.deleteDatabase('files')
    await new Promise((done) => (gone.onsuccess = done))
  })
  expect(await read()).toBeUndefined()
  await files(window, ({ fileStore }) => fileStore.write('/a.txt', 'b'))
  await window.reload()
  expect(await read()).toBe('b')
})

test('where the browser never opens a database, files last as long as the window', async () => {
  const window = await bench.open()
  await window.page.evaluate(() => {
    IDBFactory.prototype.open = () => ({}) as IDBOpenDBRequest
    const { setTimeout } = globalThis
    globalThis.setTimeout = ((run: () => void, ms: number) => setTimeout(run, ms / 100)) as typeof setTimeout
  })
  const text = await files(window, async ({ fileStore }) => {
    await fileStore.write('/a.txt', 'a')
    return (await fileStore.read('/a.txt'))?.text()
  })
  expect(text).toBe('a')
})

test('the address of a file shows it as it was, even after the file has changed', async () => {
  const window = await bench.open()
  const texts = await files(window, async ({ fileStore, openUrl }) => {
    await fileStore.write('/a.txt', new Blob(['old'], { type: 'text/plain' }))
    const url = await openUrl('/a.txt')
    await fileStore.write('/a.txt', 'new')
    const shown = await (await fetch(url!.src)).text()
    await fileStore.delete('/a.txt')
    return [shown, await (await fetch(url!.src)).text(), await openUrl('/a.txt')]
  })
  expect(texts).toEqual(['old', 'old', undefined])
})

test('where the browser keeps no blobs, as in Safari’s private windows, files last and are read all the same', async () => {
  const window = await bench.open()
  const found = await files(window, async ({ fileStore }) => {
    const { add } = IDBObjectStore.prototype
    await fileStore.write('/own/a.png', new Blob(['kept before'], { type: 'image/png' }))
    IDBObjectStore.prototype.add = function (part) {
      if (part.content instanceof Blob) throw new DOMException('Blobs are not supported', 'DataCloneError')
      return add.call(this, part)
    }
    const texts = [await (await fileStore.read('/own/a.png'))?.text()]
    for (const text of ['first', 'second'])
      await fileStore.write('/own/a.png', new Blob([text], { type: 'image/png' }))
    const file = await fileStore.read('/own/a.png')
    texts.push(file?.type, await file?.text())
    const sizes = (await fileStore.list('/own')).map(({ size }) => size)
    await fileStore.delete('/own/a.png')
    return [...texts, sizes, await fileStore.read('/own/a.png')]
  })
  expect(found).toEqual(['kept before', 'image/png', 'second', [6], undefined])
})

test('a secret outlives the window, another window can read it, and the disk holds no word of it', async () => {
  const [first, second] = [await bench.open(), await bench.open()]
  await Promise.all([
    secrets(first, ({ secureStore }) => secureStore.write('token', 'geheim-1')),
    secrets(second, ({ secureStore }) => secureStore.write('im_token', 'geheim-2')),
  ])
  await first.reload()
  const read = ({ secureStore }: typeof Secrets) =>
    Promise.all(['token', 'im_token', 'none'].map((name) => secureStore.read(name)))
  expect(await secrets(first, read)).toEqual(['geheim-1', 'geheim-2', undefined])
  expect(await secrets(second, read)).toEqual(['geheim-1', 'geheim-2', undefined])

  const stored = await first.page.evaluate(async () => {
    const open = indexedDB.open('secure_store')
    await new Promise((done) => (open.onsuccess = done))
    const secrets = open.result.transaction('secrets').objectStore('secrets').getAll()
    await new Promise((done) => (secrets.onsuccess = done))
    return secrets.result.map((sealed) => new TextDecoder().decode(sealed.text))
  })
  expect(stored).toHaveLength(2)
  expect(stored.join()).not.toContain('geheim')
})

test('a damaged key is made anew: what it sealed is gone, and secrets can be kept again', async () => {
  const window = await bench.open()
  await secrets(window, ({ secureStore }) => secureStore.write('token', 'geheim-1'))
  await window.page.evaluate(async () => {
    const open = indexedDB.open('secure_store')
    await new Promise((done) => (open.onsuccess = done))
    const keys = open.result.transaction('keys', 'readwrite').objectStore('keys')
    const put = keys.put({ damaged: true }, 'key')
    await new Promise((done) => (put.onsuccess = done))
    open.result.close()
  })
  await window.reload()
  const found = await secrets(window, async ({ secureStore }) => {
    const before = await secureStore.read('token')
    await secureStore.write('token', 'geheim-2')
    return before
  })
  await window.reload()
  expect([found, await secrets(window, ({ secureStore }) => secureStore.read('token'))]).toEqual([
    undefined,
    'geheim-2',
  ])
})

test('on a full device small texts last as long as the window, and no outdated one comes back', async () => {
  const window = await bench.open()
  const use = <Result>(work: (module: typeof Texts) => Result) =>
    window.use('/src/platform/preferences/preferences.ts', work)
  await use(({ browserPreferences }) => browserPreferences.set('user', 'ann'))
  const kept = await use(({ browserPreferences }) => {
    for (let size = 1 << 20; size > 0; size >>= 1) {
      try {
        for (;;) localStorage.setItem(`${Math.random()}`, 'x'.repeat(size))
      } catch {}
    }
    browserPreferences.set('user', 'bo'.repeat(50))
    return browserPreferences.get('user')
  })
  await window.reload()
  expect([kept, await use(({ browserPreferences }) => browserPreferences.get('user'))]).toEqual([
    'bo'.repeat(50),
    undefined,
  ])
  await window.page.evaluate(() => localStorage.clear())
})
