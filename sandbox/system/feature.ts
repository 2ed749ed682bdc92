import type { Sandbox } from '../core/sandbox'
import { PublicConfig } from './public_config'

export function install(sandbox: Sandbox): void {
  const config = sandbox.service(PublicConfig)
  sandbox.api.guest('GET', '/api/app/app-config/:appId', (call) => config.answer(call))
  sandbox.api.guest('GET', '/api/app/app-config', (call) => config.answer(call))
}
