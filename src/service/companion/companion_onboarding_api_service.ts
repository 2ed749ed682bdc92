/*
 * Makes the requests of the companion application: its state, the skill choices, the quiz, the
 * submission and the binding of a phone number. Each method describes one request to `answerOf`
 * and passes on the parsed answer. Nothing is remembered between calls, so the caller has to carry
 * the quiz's `flowToken` into each check and the texted code from `sendBindCode` into
 * `bindMobileWithSms`.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { readOptionalText } from '../../lib_base/util/record_reader'
import { BaseReq } from '../../model/auth/base_req'
import { CompanionApplicationResp } from '../../model/companion/companion_application_resp'
import { CompanionOnboardingStateResp } from '../../model/companion/companion_onboarding_state_resp'
import {
  CompanionQuizCheckResp,
  CompanionQuizQuestionSetResp,
} from '../../model/companion/companion_quiz_resp'
import { CompanionSkillConfigResp } from '../../model/companion/companion_skill_config_resp'
import type { SubmitCompanionApplicationReq } from '../../model/companion/submit_companion_application_req'

/**
 * Each reader turns raw data into one model. `describe` functions below get that model, which is
 * why they can take fields such as `questions` straight from it.
 */
const readState = asRecord(CompanionOnboardingStateResp)
const readApplication = asRecord(CompanionApplicationResp)
const readQuestions = asRecord(CompanionQuizQuestionSetResp)
const readCheck = asRecord(CompanionQuizCheckResp)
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

  /**
   * The request object is the body as it stands, with no trimming or checks here. Path and reader
   * are those of `fetchApplication`, so a caller can treat the answer as the freshly read
   * application. Only the length of the voice recording goes into `about`.
   */
  submitApplication = (request: SubmitCompanionApplicationReq) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩入驻提交申请请求',
      trace: 'companion_submit_application',
      about: `voiceDuration=${request.voiceDurationSeconds}`,
      path: ApiPaths.companions.application,
      data: request,
      parser: readApplication,
      describe: ({ applicationStatus }) => `status=${applicationStatus}`,
      fallback: '提交申请失败',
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

  fetchQuestions = () =>
    answerOf(this.api, {
      name: '陪玩入驻题库请求',
      trace: 'companion_quiz_questions',
      path: ApiPaths.companions.onboardingQuestions,
      parser: readQuestions,
      describe: ({ questions }) => `questionCount=${questions.length}`,
      fallback: '入门测试题加载失败',
    })

  /**
   * The question's id goes into the path, and the body holds only the token and the chosen
   * options. Two options picked for 'q1' are noted as `questionId=q1 selectedCount=2`; an empty
   * choice isn't stopped here and is sent as an empty list.
   */
  checkQuestion = (questionId: string, flowToken: string, selectedOptionIds: readonly string[]) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩入驻答题校验请求',
      trace: 'companion_quiz_check',
      about: `questionId=${questionId} selectedCount=${selectedOptionIds.length}`,
      path: AppApiConfig.companionOnboardingQuestionCheckPath(questionId),
      data: { flowToken, selectedOptionIds },
      parser: readCheck,
      describe: ({ correct, quizCompleted }) => `correct=${correct} completed=${quizCompleted}`,
      fallback: '答案校验失败',
    })

  /**
   * Unlike its neighbours this has no `about`, so the phone number appears only in the body. No
   * parser is given either.
   */
  sendBindCode = (mobile: string) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩入驻发送绑定验证码请求',
      trace: 'companion_send_bind_code',
      path: ApiPaths.auth.sendBindCode,
      data: { mobile },
      fallback: '发送验证码失败',
    })

  /** Gives the number as the account has it now. */
  async bindMobileWithSms(mobile: string, code: string): Promise<string> {
    // The device data has to be there before the body can be built. If building it fails, the bind
    // request isn't sent, and that error reaches the caller without the fallback text below.
    const device = await BaseReq.buildLoginReq()
    // The device's fields are spread first, so `type`, `mobile` and `code` win over any of the
    // same name. The answer is read as optional text and not as a record.
    return answerOf(this.api, {
      method: 'post',
      name: '陪玩入驻绑定手机号请求',
      trace: 'companion_bind_mobile',
      path: ApiPaths.users.bindMobile,
      data: { ...device.toJson(), type: 'SMS', mobile, code },
      parser: readOptionalText,
      fallback: '绑定手机号失败',
    })
  }
}
