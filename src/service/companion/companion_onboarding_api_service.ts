import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { CompanionApplicationResp } from '../../model/companion/companion_application_resp'
import { CompanionOnboardingStateResp } from '../../model/companion/companion_onboarding_state_resp'
import { CompanionSkillConfigResp } from '../../model/companion/companion_skill_config_resp'

const readState = asRecord(CompanionOnboardingStateResp)
const readApplication = asRecord(CompanionApplicationResp)
const readSkillConfig = asRecord(CompanionSkillConfigResp)

/** The application to become a companion. Each request fails with a text for the user. */
export class CompanionOnboardingApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchState = () =>
    answerOf(this.api, {
      name: '陪玩入驻状态请求',
      trace: 'companion_onboarding_state',
      path: ApiPaths.companions.onboardingState,
      parser: readState,
      describe: ({ entryState }) => `entryState=${entryState}`,
      fallback: '成为陪玩师入口状态读取失败',
    })

  fetchApplication = () =>
    answerOf(this.api, {
      name: '陪玩入驻申请记录请求',
      trace: 'companion_application',
      path: ApiPaths.companions.application,
      parser: readApplication,
      describe: ({ applicationStatus }) => `status=${applicationStatus}`,
      fallback: '申请记录读取失败',
    })

  fetchSkillConfig = () =>
    answerOf(this.api, {
      name: '陪玩入驻技能配置请求',
      trace: 'companion_skill_config',
      path: ApiPaths.companions.onboardingSkillConfig,
      parser: readSkillConfig,
      describe: ({ skillPriceOptions }) => `priceOptionCount=${skillPriceOptions.length}`,
      fallback: '申请配置加载失败',
    })
}
