import { Reviewer } from '../companions/reviewer'
import { RawReply } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { ProfileReviews } from '../profiles/profile_reviews'
import { AppVersions } from './app_versions'
import { Banners } from './banners'
import { LogTasks } from './log_tasks'
import { PublicConfig } from './public_config'
import { addAgreements } from './web/agreements'
import { addDesk } from './web/desk'
import { addHelpPages } from './web/help_pages'
import { addLogDesk } from './web/log_desk'
import { addPartyNight } from './web/party_night'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const config = sandbox.service(PublicConfig)
  const versions = sandbox.service(AppVersions)
  const banners = sandbox.service(Banners)

  api.guest('GET', '/api/app/app-config/:appId', (call) => config.answer(call))
  api.guest('GET', '/api/app/app-config', (call) => config.answer(call))
  api.guest('POST', '/api/app/app-version/check-update', ({ body }) => versions.check(body.versionCode))
  api.guest('GET', '/media/packages/latest.apk', () => {
    const { bytes } = versions.package
    return new RawReply(bytes, {
      'Content-Type': 'application/vnd.android.package-archive',
      'Content-Length': String(bytes.length),
    })
  })

  api.guest('GET', '/api/v1/banners', ({ query }) => ({ items: banners.at(query.position ?? '') }))

  const tasks = sandbox.service(LogTasks)
  const task = '/api/v1/user-log-upload/tasks/:id'
  api.user('GET', '/api/v1/user-log-upload/pending', ({ userId }) => tasks.pending(userId))
  api.user('GET', task, ({ userId, params }) => tasks.find(userId, params.id))
  api.user('POST', `${task}/start`, ({ userId, params, origin }) => tasks.start(userId, params.id, origin))
  api.user('POST', `${task}/complete`, ({ userId, params, body }) =>
    tasks.finish(userId, params.id, 'SUCCESS', body),
  )
  api.user('POST', `${task}/fail`, ({ userId, params, body }) =>
    tasks.finish(userId, params.id, 'FAILED', body),
  )

  addDesk(sandbox, {
    公开配置: config.stored,
    应用版本: versions.stored,
    横幅: banners.stored,
    资料先审后发: sandbox.service(ProfileReviews).rules,
    陪玩师审核: sandbox.service(Reviewer).rules,
  })
  addLogDesk(sandbox)
  addAgreements(sandbox)
  addHelpPages(sandbox)
  addPartyNight(sandbox)
}
