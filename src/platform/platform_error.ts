/**
 * Something outside the app went wrong. The kind is for code and the cause for the log. There is no message, so that
 * people read the words of whoever called, and never the browser's.
 */
export class PlatformError<Kind extends string = string> extends Error {
  constructor(
    readonly kind: Kind,
    cause?: unknown,
  ) {
    super('', { cause })
    this.name = kind
  }

  override toString(): string {
    return this.cause === undefined ? this.kind : `${this.kind}: ${this.cause}`
  }
}
