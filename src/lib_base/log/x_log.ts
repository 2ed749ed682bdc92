import { type Clock, systemClock } from '../../platform/clock/clock'
import type { FileStore } from '../../platform/files/file_store'
import { LogFiles } from './log_files'
import { type LogEvent, type LogLevel, XPrinter } from './x_printer'

type ConsoleMethod = 'debug' | 'info' | 'warn' | 'error'

const consoleMethods: Readonly<Record<LogLevel, ConsoleMethod>> = {
  trace: 'debug',
  debug: 'debug',
  info: 'info',
  warning: 'warn',
  error: 'error',
  fatal: 'error',
}

/** The app's one logger. Lines go to the console, and to files once it is initialised. */
export class XLog {
  /** Where the files are; empty until `init`. */
  logDir = ''
  readonly #printer = new XPrinter()
  #files: LogFiles | undefined

  constructor(
    private readonly clock: Clock = systemClock,
    private readonly output: Pick<Console, ConsoleMethod> = console,
  ) {}

  init(files: FileStore): void {
    this.logDir = '/x_log'
    this.output.info(`logDir: ${this.logDir}`)
    this.#files = new LogFiles(files, this.logDir, this.clock)
  }

  debug(message: string): void {
    this.#write({ level: 'debug', message })
  }

  info(message: string, options: { writeFile?: boolean } = {}): void {
    this.#write({ level: 'info', message }, options.writeFile)
  }

  warning(message: string): void {
    this.#write({ level: 'warning', message })
  }

  /** Without a stack trace of its own the line shows the error's. */
  error(message: string, options: { error?: unknown; stackTrace?: string } = {}): void {
    const { error, stackTrace = error instanceof Error ? framesOf(error) : undefined } = options
    this.#write({ level: 'error', message, error, stackTrace })
    void this.flush()
  }

  /** Done when all lines so far are in the files. */
  async flush(): Promise<void> {
    await this.#files?.flush()
  }

  #write(event: Omit<LogEvent, 'time'>, writeFile = true): void {
    const lines = this.#printer.log({ ...event, time: this.clock.now() })
    const shown = lines.flatMap((line) => line.match(/.{1,1024}/gs) ?? [line])
    this.output[consoleMethods[event.level]](shown.join('\n'))
    if (writeFile) this.#files?.add(lines)
  }
}

const framesOf = (error: Error): string | undefined =>
  error.stack
    ?.split(/\n(?= {4}at )/)
    .slice(1)
    .join('\n')

export const logger = new XLog()
