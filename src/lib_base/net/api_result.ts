/** The result of every API call. Code 0 is success, -1 an unreadable reply. */
export class ApiResult<T> {
  constructor(
    readonly code: number,
    readonly data?: T,
    readonly msg?: string,
  ) {}

  get isSuccess(): boolean {
    return this.code === 0
  }

  toString(): string {
    return `ApiResult{code: ${this.code}, data: ${this.data}, msg: ${this.msg}}`
  }
}

/** Turns the envelope's decoded `data` into the caller's record. Called only for code 0 with data. */
export type Parser<T> = (data: unknown) => T
