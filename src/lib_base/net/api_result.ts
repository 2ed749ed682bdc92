/** The result of every API call. Code 0 is success, -1 an unreadable reply. */
export class ApiResult<T> {
  constructor(
    readonly code: number,
    readonly data?: T,
    readonly msg?: string,
    /** False when no readable answer came: the back end may have done it or not. */
    readonly isAnswered = code !== -1 && (code < 500 || code > 599),
  ) {}

  get isSuccess(): boolean {
    return this.code === 0
  }

  toString(): string {
    return `ApiResult{code: ${this.code}, data: ${this.data}, msg: ${this.msg}}`
  }
}

/** A refused call, thrown by those who have no use for its result. Its message is for the user. */
export class ApiFailure extends Error {
  override readonly name = 'ApiFailure'
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** No readable answer came: the back end may have done what was asked, or not. */
export class LostAnswer extends ApiFailure {}

/** Turns the envelope's decoded `data` into the caller's record. Called only for code 0 with data. */
export type Parser<T> = (data: unknown) => T
