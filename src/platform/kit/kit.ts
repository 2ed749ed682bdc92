import { EventStream } from '../../lib_base/util/event_stream'
import { Once } from '../../lib_base/util/once'

/** Another company's kit, or the phone's system, has failed, in its own words. */
export class KitError extends Error {
  override readonly name = 'KitError'
  constructor(
    readonly code: string,
    message = '',
  ) {
    super(message)
  }
}

/** There is no such kit here: the app runs in a browser, or in a shell that was built without it. */
export class KitMissingError extends Error {
  override readonly name = 'KitMissingError'
}

type Methods = Readonly<Record<string, (...args: readonly unknown[]) => unknown>>

/** A kit somewhere else. Each of its methods passes the call on; what it tells by itself comes over `events`. */
export function distantKit<Kit extends object>(
  call: (method: string, args: readonly unknown[]) => Promise<unknown>,
  events = new EventStream<unknown>(),
): Kit {
  const passOn = (_: object, name: string) =>
    name === 'events' ? events : (...args: readonly unknown[]) => call(name, args)
  return new Proxy({}, { get: passOn as ProxyHandler<object>['get'] }) as Kit
}

/** Calls a method by its name. */
export const callKit = async (kit: object, method: string, args: readonly unknown[]): Promise<unknown> =>
  (kit as Methods)[method]?.(...args)

/** A kit whose code loads with the first call. */
export function lateKit<Kit extends object>(load: () => Promise<Kit>): Kit {
  const events = new EventStream<unknown>()
  const loading = new Once<Kit>()
  const loadKit = async () => {
    const kit: Kit & { readonly events?: EventStream<unknown> } = await load()
    kit.events?.listen((event) => events.emit(event))
    return kit
  }
  return distantKit(async (method, args) => callKit(await loading.run(loadKit), method, args), events)
}
