import { RealPersonFaceAuthResultResp } from '../../model/settings/real_person_auth_models'
import type { AliyunFaceAuthPluginGateway } from './aliyun_face_auth_plugin_gateway'
import type { RealPersonFaceVerifyResult } from './face_verify_result'
import type { RealPersonAuthApiService } from './real_person_auth_api_service'

export interface RealPersonFaceAuthFlowResult {
  readonly isSuccess: boolean
  /** The check itself has ended: the next try needs a new one. */
  readonly isRetryableInvalid: boolean
  readonly verdict: RealPersonFaceAuthResultResp
}

/** One face check, from its beginning to the verdict. */
export class RealPersonFaceAuthFlow {
  constructor(
    private readonly service: Pick<RealPersonAuthApiService, 'initFaceAuth' | 'fetchFaceAuthResult'>,
    private readonly plugin: AliyunFaceAuthPluginGateway,
  ) {}

  /** `lastCertifyId` names the check that the user left, if any. A failed request throws, a failed face is a result. */
  async start(lastCertifyId: string, forceNewSession: boolean): Promise<RealPersonFaceAuthFlowResult> {
    await this.plugin.init()
    const begun = await this.service.initFaceAuth(await this.plugin.getMetaInfo(), forceNewSession)
    const certifyId = begun.certifyId || lastCertifyId
    const seen = await this.plugin.verify(certifyId)
    const { status, isRetryableInvalid } = seen
    if (status !== 'success') {
      return { isSuccess: false, isRetryableInvalid, verdict: verdictWithout(certifyId, seen) }
    }
    const verdict = await this.service.fetchFaceAuthResult(certifyId)
    return { isSuccess: verdict.passed, isRetryableInvalid, verdict }
  }
}

/** The back end isn't asked about a face that wasn't found right. */
function verdictWithout(
  certifyId: string,
  { status, message, isRetryableInvalid }: RealPersonFaceVerifyResult,
): RealPersonFaceAuthResultResp {
  return new RealPersonFaceAuthResultResp({
    certifyId,
    passed: false,
    authLevel: 'none',
    faceAuthStatus: status === 'cancelled' || isRetryableInvalid ? 'none' : 'failed',
    subCode: '',
    message,
  })
}
