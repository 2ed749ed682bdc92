import { EventStream } from '../../lib_base/util/event_stream'
import { systemClock } from '../clock/clock'
import { callKit, distantKit, KitError, KitMissingError } from './kit'
import type { ShellCall, ShellKits, ShellMessage, ShellPort } from './shell_protocol'

type Name = keyof ShellKits

/**
 * What a shell knows of its device it tells at once, and the app doesn't start without an answer. Only the advertising
 * id comes from a service that may take its time.
 */
const deviceLimitMs = 1000
const isKnownAtOnce = ({ kit, method }: ShellCall) => kit === 'device' && method !== 'getOaid'

interface Waiting {
  readonly resolve: (answer: unknown) => void
  readonly reject: (error: Error) => void
}

const waiting = new Map<number, Waiting>()
const told = new Map<Name, EventStream<unknown>>()
let lastId = 0

const eventsOf = (name: Name) => {
  const events = told.get(name) ?? new EventStream<unknown>()
  told.set(name, events)
  return events
}

/** The shell's port. It is looked for at each call, since a shell may take its time. */
function port(): ShellPort | undefined {
  const { appShell } = globalThis as { readonly appShell?: ShellPort }
  if (appShell) appShell.onmessage = ({ data }) => take(JSON.parse(data))
  return appShell
}

function take(message: ShellMessage): void {
  if ('kit' in message) {
    eventsOf(message.kit).emit(message.event)
    return
  }
  const call = waiting.get(message.id)
  waiting.delete(message.id)
  if (!('error' in message)) call?.resolve(message.answer)
  else if (message.error.code === 'missing') call?.reject(new KitMissingError(message.error.message))
  else call?.reject(new KitError(message.error.code, message.error.message))
}

async function callShell(kit: Name, method: string, args: readonly unknown[]): Promise<unknown> {
  const shell = port()
  if (!shell) throw new KitMissingError()
  const file = args.find((arg) => arg instanceof Blob)
  const bytes = await file?.arrayBuffer()
  const call: ShellCall = { id: ++lastId, kit, method, args: args.map((arg) => (arg === file ? null : arg)) }
  return new Promise((resolve, reject) => {
    waiting.set(call.id, { resolve, reject })
    if (isKnownAtOnce(call)) systemClock.after(deviceLimitMs, () => reject(new KitMissingError()))
    if (bytes) shell.postMessage(bytes)
    shell.postMessage(JSON.stringify(call))
  })
}

/** A kit of the Android shell. What the shell doesn't have is done in the browser's way, where there is one. */
export function shellKit<K extends Name>(name: K, inBrowser?: ShellKits[K]): ShellKits[K] {
  return distantKit<ShellKits[K]>(async (method, args) => {
    try {
      return await callShell(name, method, args)
    } catch (error) {
      if (!inBrowser || !(error instanceof KitMissingError)) throw error
      return callKit(inBrowser, method, args)
    }
  }, eventsOf(name))
}
