import { ApiError, RawReply } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { AppVersions } from './app_versions'
import { Banners, bannerPicture } from './banners'
import { PublicConfig } from './public_config'
import { addAgreements } from './web/agreements'
import { addDesk } from './web/desk'
import { addHelpPages } from './web/help_pages'
import { addPartyNight } from './web/party_night'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const config = sandbox.service(PublicConfig)
  const versions = sandbox.service(AppVersions)
  const banners = sandbox.service(Banners)

  api.guest('GET', '/api/app/app-config/:appId', (call) => config.answer(call))
  api.guest('GET', '/api/app/app-config', (call) => config.answer(call))
  api.guest('POST', '/api/app/app-version/check-update', ({ body }) => versions.check(body.versionCode))

  api.guest('GET', '/api/v1/banners', ({ query }) => ({ items: banners.at(query.position ?? '') }))
  api.guest('GET', '/media/banners/:name.svg', ({ params }) => {
    const picture = bannerPicture(params.name ?? '')
    if (!picture) throw new ApiError(404, '图片不存在')
    return new RawReply(picture, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' })
  })

  addDesk(sandbox, { 公开配置: config.slice, 应用版本: versions.slice, 横幅: banners.slice })
  addAgreements(sandbox)
  addHelpPages(sandbox)
  addPartyNight(sandbox)
}
