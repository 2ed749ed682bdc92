import { Registry, registry } from '../../../src/lib_base/controller/registry'
import { AppNavigator, appNavigator } from '../../../src/lib_base/routers/navigator'
import { FakeClock, settle, waitingTimers } from '../../../src/lib_base/testing/fake_clock'
import { EventStream } from '../../../src/lib_base/util/event_stream'
import { AppToast } from '../../../src/lib_base/widgets/basic/app_toast'
import { type Clock, systemClock } from '../../../src/platform/clock/clock'
import { browserNetwork } from '../../../src/platform/network/network'
import { here } from './near_page'
import { useNearSound } from './near_sound'
import { storage, useNearStorage } from './near_storage'
import { useNearTurns } from './near_turns'

/** The time of all phones and services of a walk. It moves on only when nothing more happens without it. */
class WorldClock extends FakeClock {
  protected override async settle(): Promise<void> {
    for (let quiet = 0; quiet < 3; ) {
      await settle()
      quiet = storage.stepsNow === 0 ? quiet + 1 : 0
    }
  }
}
let clock: WorldClock | undefined
/** End what this world listens to: some of the app’s streams outlast it here. In a browser they go with their page. */
const endings = new Set<() => void>()

/**
 * A time at which nothing has happened yet, for phones (`NearPhone`) and services that share this process. Each page has
 * its own of what is set up below. What other modules of the app keep for themselves, such as `blockChanges`, all phones
 * share: a walk in which that matters has to set it up here, too.
 */
export function newNearWorld({ storageMs = 0 } = {}): WorldClock {
  if (!clock) setUp()
  // They would keep all of the last world in memory.
  waitingTimers.clear()
  for (const end of endings) end()
  endings.clear()
  clock = new WorldClock()
  storage.stepMs = storageMs
  return clock
}

/** What the app asks of its browser comes from the page that asks. */
function setUp(): void {
  const time = (): Clock => here.getStore()?.clock ?? clock!
  Object.assign(systemClock, {
    now: () => time().now(),
    elapsed: () => time().elapsed(),
    after: (ms, run) => time().after(ms, run),
    every: (ms, run) => time().every(ms, run),
    afterFrame: (run) => time().afterFrame(run),
  } satisfies Clock)
  useNearStorage((ms, run) => clock!.after(ms, run))
  AppToast.show = (text) => {
    const page = here.getStore()
    if (!page || text.trim() === '') return
    page.toasts.push(text)
    page.toastStream.emit(text)
  }
  const [nobodysRegistry, nobodysNavigator] = [new Registry(), new AppNavigator()]
  ownInEachPage(registry, () => here.getStore()?.registry ?? nobodysRegistry)
  ownInEachPage(appNavigator, () => here.getStore()?.navigator ?? nobodysNavigator)
  const document = {
    hasFocus: () => here.getStore()?.isFocused ?? true,
    visibilityState: 'visible',
    addEventListener() {},
    removeEventListener() {},
  }
  const navigator = {
    userAgent: 'node',
    get locks() {
      return here.getStore()?.phone.locks
    },
    get onLine() {
      return here.getStore()?.isOnline ?? true
    },
  }
  for (const [name, value] of Object.entries({ document, navigator }))
    Object.defineProperty(globalThis, name, { configurable: true, value })
  const { listen } = EventStream.prototype
  EventStream.prototype.listen = function (listener) {
    const end = listen.call(this, listener)
    endings.add(end)
    return end
  }
  useNearSound()
  useNearTurns()
  browserNetwork.onChange = (listener) => here.getStore()?.onNetworkChange(listener) ?? (() => {})
}

/** The singleton that the app imports passes everything on to the one of the page that asks. */
function ownInEachPage<T extends object>(one: T, ofPage: () => T): void {
  for (const name of Object.getOwnPropertyNames(Object.getPrototypeOf(one)))
    Object.defineProperty(one, name, {
      get: () => {
        const its = ofPage()
        const member: unknown = Reflect.get(its, name)
        return typeof member === 'function' ? member.bind(its) : member
      },
    })
}
