/**
 * Types two builds whose results callers can't rely on.
 */
export function buildApp(apiOrigin?: string): Promise<unknown>
export function buildSandbox(): Promise<unknown>
