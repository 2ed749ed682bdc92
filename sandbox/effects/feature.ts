import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { FileReply } from '../core/api'
import type { Sandbox } from '../core/sandbox'

const files = fileURLToPath(new URL('./assets/', import.meta.url))

export function install(sandbox: Sandbox): void {
  const names = new Set(readdirSync(files))
  sandbox.api.guest(
    'GET',
    '/media/effects/:name',
    ({ params: { name = '' } }) => new FileReply(files + (names.has(name) ? name : 'none')),
  )
}
