import type { Sandbox } from '../core/sandbox'
import { TownLife } from './town_life'

export function install(sandbox: Sandbox): void {
  if (sandbox.isLively) sandbox.service(TownLife)
}
