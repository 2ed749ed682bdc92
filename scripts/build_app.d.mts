export function buildApp(outDir: string, apiOrigin?: string): Promise<unknown>
