import { readdirSync } from 'node:fs'
import { ApiError, FileReply } from '../core/api'
import type { Sandbox } from '../core/sandbox'

const files = 'sandbox/pictures/files/'

/** The pictures that the world starts with: people, posts, rooms and so on. `scripts/pictures/make.mjs` makes them. */
export function install(sandbox: Sandbox): void {
  const names = new Set(
    (readdirSync(files, { recursive: true }) as string[]).map((name) => name.replaceAll('\\', '/')),
  )
  const headers = { 'Cache-Control': 'public, max-age=2592000' }
  sandbox.api.guest('GET', '/media/:folder/:file.webp', ({ params }) => {
    const name = `${params.folder}/${params.file}.webp`
    if (!names.has(name)) throw new ApiError(404, '图片不存在')
    return new FileReply(files + name, headers)
  })
}
