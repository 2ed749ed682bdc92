import type { Sandbox } from '../core/sandbox'
import { Town } from './town'

export function install(sandbox: Sandbox): void {
  if (sandbox.isLively) sandbox.service(Town)
}
