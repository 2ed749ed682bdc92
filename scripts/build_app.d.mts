/*
 * Types buildApp for TypeScript callers, who may omit its options.
 */
import type { Rolldown } from 'vite'

export function buildApp(
  outDir: string,
  options?: { readonly apiOrigin?: string; readonly services?: 'sandbox' | 'real' },
): Promise<Rolldown.RolldownOutput>
