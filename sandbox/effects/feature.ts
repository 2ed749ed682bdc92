import { readdirSync } from 'node:fs'
import { FileReply } from '../core/api'
import type { Sandbox } from '../core/sandbox'

const files = 'sandbox/effects/assets/'

export function install(sandbox: Sandbox): void {
  const names = new Set(readdirSync(files))
  sandbox.api.guest(
    'GET',
    '/media/effects/:name',
    ({ params: { name = '' } }) => new FileReply(files + (names.has(name) ? name : 'none')),
  )
}
