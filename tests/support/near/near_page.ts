import { AsyncLocalStorage } from 'node:async_hooks'
import { IDBFactory } from 'fake-indexeddb'
import { Registry } from '../../../src/lib_base/controller/registry'
import { AppNavigator } from '../../../src/lib_base/routers/navigator'
import { EventStream } from '../../../src/lib_base/util/event_stream'
import type { Clock } from '../../../src/platform/clock/clock'
import { type FileStore, memoryFileStore } from '../../../src/platform/files/file_store'
import type { Preferences } from '../../../src/platform/preferences/preferences'
import type { Services } from '../bad_line'
import { NearLocks } from './near_locks'
import type { SilentTrack } from './near_sound'

/** The page on whose behalf something runs. Nothing while the test itself or a service does. */
export const here = new AsyncLocalStorage<NearPage>()

/** To be called later by somebody else, and still on behalf of this page. Nothing runs for one that has gone. */
export function bind<Run extends (...words: never[]) => unknown>(run: Run): Run {
  const page = here.getStore()
  if (!page) return run
  return ((...words: never[]) => (page.isGone ? undefined : page.run(() => run(...words)))) as Run
}

/**
 * A phone in this process, with what its pages share. Each walk's phones are in one world (`newNearWorld`), whose
 * globals are those of the page that asks.
 *
 *   const phone = new NearPhone('ann', clock)
 *   const page = phone.openPage()
 *   page.run(() => new ImSessionManager(…))
 *   page.vanish()
 */
export class NearPhone {
  readonly locks = new NearLocks()
  readonly databases = new IDBFactory()
  readonly files: FileStore
  /** The one that the user turned to last comes last, and has the focus. */
  pages: readonly NearPage[] = []
  /** How long its microphone takes to open. */
  microphoneMs = 0
  readonly #texts = new Map<string, string>()
  readonly #listeners = new Set<{ readonly page: NearPage; readonly key: string; tell(): void }>()
  #opened = 0

  constructor(
    readonly name: string,
    readonly clock: Clock,
    /** How wrong its time is. */
    readonly skewMs = 0,
  ) {
    this.files = memoryFileStore(clock.now)
  }

  openPage(): NearPage {
    const page = new NearPage(this, `${this.name}.${++this.#opened}`)
    this.pages = [...this.pages, page]
    return page
  }

  /** The texts of the phone, as one of its pages sees them: the others hear of each change. */
  preferencesOf(page: NearPage): Preferences {
    const change = (key: string, text?: string) => {
      if (this.#texts.get(key) === text) return
      if (text === undefined) this.#texts.delete(key)
      else this.#texts.set(key, text)
      for (const listener of this.#listeners)
        if (listener.page !== page && listener.key === key) this.clock.after(1, listener.tell)
    }
    return {
      get: (key) => this.#texts.get(key),
      set: (key, text) => change(key, text),
      remove: (key) => change(key),
      onChangeElsewhere: (key, listener) =>
        void this.#listeners.add({ page, key, tell: () => page.isGone || page.run(listener) }),
    }
  }
}

/** One page of the app, without a screen. */
export class NearPage {
  isGone = false
  isOnline = true
  /** So many of its next writes into IndexedDB find no room. */
  refusedWrites = 0
  readonly toasts: string[] = []
  /** Each of them as it shows. */
  readonly toastStream = new EventStream<string>()
  /** The app-wide singletons that live here. */
  readonly registry = new Registry()
  /** What its user has open. */
  readonly navigator = new AppNavigator()
  /** What keeps the microphone and the camera on, and what comes out of the loudspeaker. */
  readonly microphone = new Set<SilentTrack>()
  readonly camera = new Set<SilentTrack>()
  readonly played = new Set<SilentTrack>()
  readonly #networkListeners = new Set<() => void>()
  readonly #sockets = new Set<WebSocket>()

  constructor(
    readonly phone: NearPhone,
    readonly name: string,
  ) {}

  run<T>(work: () => T): T {
    return here.run(this, work)
  }

  get isFocused(): boolean {
    return this.phone.pages.at(-1) === this
  }

  /** The user turns to it. */
  focus(): void {
    this.phone.pages = [...this.phone.pages.filter((other) => other !== this), this]
    this.tellNetwork()
  }

  onNetworkChange(listener: () => void): () => void {
    const tell = () => this.run(listener)
    this.#networkListeners.add(tell)
    return () => void this.#networkListeners.delete(tell)
  }

  /** The network has come or gone, or the user has come back. */
  tellNetwork(isOnline = this.isOnline): void {
    this.isOnline = isOnline
    for (const tell of [...this.#networkListeners]) tell()
  }

  /** The phone's time, whose timers go on behalf of this page and end with it. */
  get clock(): Clock {
    const { clock, skewMs } = this.phone
    const own = (run: () => void) => this.run(() => bind(run))
    return {
      now: () => clock.now() + skewMs,
      elapsed: clock.elapsed,
      after: (ms, run) => clock.after(ms, own(run)),
      every: (ms, run) => clock.every(ms, own(run)),
      afterFrame: (run) => clock.afterFrame(own(run)),
    }
  }

  /** The services as this page reaches them: what it has sent arrives though it has gone, but nobody hears the answer. */
  reach({ http, openSocket }: Services): Services {
    const ask = <T>(send: () => Promise<T>) =>
      new Promise<T>((done, fail) => {
        here.exit(send).then(
          (answer) => this.isGone || done(answer),
          (error) => this.isGone || fail(error),
        )
      })
    return {
      http: {
        send: (request) => ask(() => http.send(request)),
        download: (request) => ask(() => http.download(request)),
      },
      openSocket: (url) => {
        const socket = here.exit(() => openSocket(url))
        this.#sockets.add(socket)
        return withBoundHandlers(socket)
      },
    }
  }

  /** It goes at once, as a page does that is closed, loaded anew or killed with its app. */
  vanish(): void {
    this.isGone = true
    this.phone.pages = this.phone.pages.filter((other) => other !== this)
    this.phone.locks.forget(this)
    for (const socket of this.#sockets) here.exit(() => socket.close())
  }
}

function withBoundHandlers(socket: WebSocket): WebSocket {
  const send = socket.send.bind(socket)
  socket.send = (text) => here.exit(() => send(text))
  for (const name of ['onopen', 'onmessage', 'onclose'] as const) {
    let handler: unknown = null
    Object.defineProperty(socket, name, {
      get: () => handler,
      set: (run) => {
        handler = run && bind(run)
      },
    })
  }
  return socket
}
