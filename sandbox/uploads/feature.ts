import { FileReply, RawReply } from '../core/api'
import { forever } from '../core/files'
import type { Sandbox } from '../core/sandbox'
import { Uploads } from './uploads'

export function install(sandbox: Sandbox): void {
  const uploads = sandbox.service(Uploads)

  sandbox.api.user('POST', '/api/v1/uploads/presigned-url', ({ body, origin }) =>
    uploads.presign(String(body.scene), String(body.extension), origin),
  )
  sandbox.api.guest('PUT', '/uploads/:name', async ({ params, query, request }) => {
    const status = await uploads.put(params.name ?? '', query, request)
    const code = { 403: 'AccessDenied', 413: 'EntityTooLarge' }[status]
    return new RawReply(
      code ? `<Error><Code>${code}</Code></Error>` : '',
      { 'Content-Type': 'text/xml' },
      status,
    )
  })
  // The name can't lead anywhere else: a slash in it, even an encoded one, belongs to no stored file.
  sandbox.api.guest('GET', '/uploads/:name', ({ params }) => {
    const name = /^[0-9a-f-]{36}\.[a-z0-9]+$/.test(params.name ?? '') ? params.name! : 'none'
    return new FileReply(uploads.path(name), forever)
  })
}
