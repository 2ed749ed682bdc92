/*
 * Turns a log event into lines of text and keeps no state; where they go is up to the caller.
 */
import { localDateTimeText } from '../util/date_time'

export type LogLevel = 'trace' | 'debug' | 'info' | 'warning' | 'error' | 'fatal'

export interface LogEvent {
  readonly level: LogLevel
  readonly message: string
  readonly error?: unknown
  readonly stackTrace?: string
  /** Milliseconds since the epoch. */
  readonly time: number
}

/** How log lines look, on the console and in files. */
export class XPrinter {
  static readonly levelPrefixes: Readonly<Record<LogLevel, string>> = {
    trace: '[X-LOG-I]',
    debug: '[X-LOG-D]',
    info: '[X-LOG-I]',
    warning: '[X-LOG-W]',
    error: '[X-LOG-E]',
    fatal: '[X-LOG-FATAL]',
  }

  /**
   * The trace 'a  \n\n  b\n' gives 'a' and '  b': line ends are trimmed, indentation stays, blank
   * lines go. A missing trace becomes one blank line, which is dropped as well.
   */
  log({ level, message, error, stackTrace = '', time }: LogEvent): readonly string[] {
    const first = `${XPrinter.levelPrefixes[level]} ${localDateTimeText(time)} ${message}`
    // Compared with undefined and null, so that a thrown 0 or '' is still printed.
    const hasError = error !== undefined && error !== null
    return [
      hasError ? `${first}  ERROR: ${error}` : first,
      ...stackTrace
        .split('\n')
        .map((line) => line.trimEnd())
        .filter((line) => line !== ''),
    ]
  }
}
