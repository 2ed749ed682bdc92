export function buildApp(apiOrigin?: string): Promise<unknown>
