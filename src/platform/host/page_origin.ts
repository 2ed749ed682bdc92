/** The address that serves the app, such as "http://localhost:8080"; a fixed one where no page is open. */
export const pageOrigin = (): string => globalThis.location?.origin ?? 'http://localhost'
