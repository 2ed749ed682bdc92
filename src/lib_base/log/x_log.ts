export type LogLevel = 'trace' | 'debug' | 'info' | 'warning' | 'error' | 'fatal'

/** The app's one logger. Lines go to the console, and to files once it is initialised. */
export class XLog {
  logDir = ''

  debug(message: string): void {
    console.debug(`[X-LOG-D] ${message}`)
  }

  info(message: string, _options: { writeFile?: boolean } = {}): void {
    console.info(`[X-LOG-I] ${message}`)
  }

  warning(message: string): void {
    console.warn(`[X-LOG-W] ${message}`)
  }

  error(message: string, options: { error?: unknown; stackTrace?: string } = {}): void {
    console.error(`[X-LOG-E] ${message}`, options.error ?? '')
  }
}

export const logger = new XLog()
