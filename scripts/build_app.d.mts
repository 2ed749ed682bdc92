export function buildApp(
  outDir: string,
  options?: { readonly apiOrigin?: string; readonly services?: 'sandbox' | 'real' },
): Promise<unknown>
