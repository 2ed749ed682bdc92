/** The session hook has dealt with the reply: the caller shows nothing more. */
export class ApiUnauthorizedHandledException extends Error {
  override readonly name = 'ApiUnauthorizedHandledException'
  override toString(): string {
    return this.name
  }
}

/** The real-name hook has dealt with the reply: the caller shows nothing more. */
export class ApiRealNameAuthRequiredHandledException extends Error {
  override readonly name = 'ApiRealNameAuthRequiredHandledException'
  override toString(): string {
    return this.name
  }
}
