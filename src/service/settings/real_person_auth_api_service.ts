/*
 * Sends the requests for proving who somebody is: the status, the name, the start of a face check
 * and its result. Each goes through answerOf, which is given a parser for the answer and a
 * fallback text. A face check needs initFaceAuth first, since its certifyId is what
 * fetchFaceAuthResult asks about. submitAuth is the one call that changes the error, so that a
 * form can tell a refused name from other failures.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure, LostAnswer } from '../../lib_base/net/api_result'
import { asRecord } from '../../lib_base/util/json_record'
import { type RealNameAuthFormValue, RealNameAuthResp } from '../../model/settings/real_name_auth_models'
import {
  RealPersonAuthStatusResp,
  RealPersonFaceAuthInitResp,
  RealPersonFaceAuthResultResp,
} from '../../model/settings/real_person_auth_models'
import { loadCurrentUserProfileFromServer } from '../user/current_user_api_service'

/**
 * The parsers are made once, when the module loads, and shared by the instances of the service.
 */
const readStatus = asRecord(RealPersonAuthStatusResp)
const readNameResult = asRecord(RealNameAuthResp)
const readFaceInit = asRecord(RealPersonFaceAuthInitResp)
const readFaceResult = asRecord(RealPersonFaceAuthResultResp)

const ALREADY_VERIFIED = 1013

/** A refused name. It has no text for the user: each form words it in its own way. */
export class RealNameAuthSubmitException extends Error {
  override readonly name = 'RealNameAuthSubmitException'
  constructor(readonly code: number) {
    // The message stays empty, so whoever catches this has to go by code or isAlreadyVerified.
    // Showing the message would show nothing.
    super()
  }

  /** The back end knows the name from before. */
  get isAlreadyVerified(): boolean {
    return this.code === ALREADY_VERIFIED
  }
}

/** Who somebody really is: by their name first, and then by their face. No name or number is ever logged. */
export class RealPersonAuthApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchCurrentUserProfile = () => loadCurrentUserProfileFromServer(this.api)

  fetchAuthStatus = () =>
    answerOf(this.api, {
      name: '实人认证状态查询',
      path: ApiPaths.safety.realPersonStatus,
      parser: readStatus,
      describe: ({ realNameVerified, authLevel, faceAuthStatus, certifyId }) =>
        `realNameVerified=${realNameVerified}, authLevel=${authLevel}, faceAuthStatus=${faceAuthStatus}, certifyId=${certifyId}`,
      fallback: '获取实名认证状态失败，请稍后重试',
    })

  async submitAuth(form: RealNameAuthFormValue): Promise<RealNameAuthResp> {
    // Turned into JSON once, so the lengths in the log belong to the very data that is sent.
    const data = form.toJson()
    try {
      // The await matters: with a bare return the promise would leave the try block, and a refusal
      // would never reach the catch below.
      return await answerOf(this.api, {
        method: 'post',
        name: '实名认证提交',
        about: `nameLength=${data.certName.length}, certNoLength=${data.certNo.length}`,
        path: ApiPaths.safety.realPersonInit,
        data,
        // Being asked for the name while giving it would lead in a circle.
        requestOptions: { handleRealNameAuthRequired: false },
        parser: readNameResult,
        describe: ({ needFaceAuth, realNameAuthResult, certifyId }) =>
          `needFaceAuth=${needFaceAuth}, realNameAuthResult=${realNameAuthResult}, certifyId=${certifyId}`,
        fallback: '实名认证提交失败，请稍后重试',
      })
    } catch (error) {
      // A LostAnswer goes on as it is, because it doesn't tell whether the name was refused. Only
      // the other ApiFailures become a refusal, with their code kept.
      if (!(error instanceof ApiFailure) || error instanceof LostAnswer) throw error
      throw new RealNameAuthSubmitException(error.code)
    }
  }

  /**
   * forceNewSession is sent only when it is true, since spreading false adds no key: the body is
   * then just the metaInfo. The log tells the length of metaInfo and not its text, as the gateway
   * promises.
   */
  initFaceAuth = (metaInfo: string, forceNewSession: boolean) =>
    answerOf(this.api, {
      method: 'post',
      name: '实人认证初始化',
      about: `metaInfoLength=${metaInfo.length}, forceNewSession=${forceNewSession}`,
      path: ApiPaths.safety.faceInit,
      data: { metaInfo, ...(forceNewSession && { forceNewSession }) },
      parser: readFaceInit,
      describe: ({ certifyId, faceAuthStatus }) => `certifyId=${certifyId}, faceAuthStatus=${faceAuthStatus}`,
      fallback: '初始化实人认证失败，请稍后重试',
    })

  /**
   * The parsed answer carries passed, which the face flow takes as the final word, whatever the
   * kit has said on the phone.
   */
  fetchFaceAuthResult = (certifyId: string) =>
    answerOf(this.api, {
      name: '实人认证结果查询',
      about: `certifyId=${certifyId}`,
      path: AppApiConfig.realPersonFaceAuthResultPath(certifyId),
      parser: readFaceResult,
      describe: ({ passed, authLevel, faceAuthStatus, subCode }) =>
        `passed=${passed}, authLevel=${authLevel}, faceAuthStatus=${faceAuthStatus}, subCode=${subCode}`,
      fallback: '查询实人认证结果失败，请稍后重试',
    })
}
