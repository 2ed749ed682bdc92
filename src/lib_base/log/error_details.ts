/** The tail of a line that reports an error which isn't one of its own. */
export const errorDetails = (error: unknown): string =>
  `error=${error} stackTrace=${error instanceof Error ? (error.stack ?? '') : ''}`
