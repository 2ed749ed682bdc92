import { ApiPaths } from '../../config/api_paths'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { apiResultOf } from '../../lib_base/net/api_result_of'
import { BaseReq } from '../../model/auth/base_req'
import type { LoginReq, SendLoginCodeReq } from '../../model/auth/login_reqs'
import type { UserResp } from '../../model/user/user_resp'
import { readUser } from '../user/current_user_api_service'

/** Signs users in, in each way that the back end offers. */
export class LoginApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  sendCode(request: SendLoginCodeReq): Promise<ApiResult<unknown>> {
    return apiResultOf(this.api.postTyped(ApiPaths.auth.sendSms, () => undefined, { data: request }))
  }

  /** Each way in has its path in `ApiPaths.auth`. A success that signs nobody in comes without a user. */
  async signIn(path: string, request: LoginReq): Promise<ApiResult<UserResp>> {
    const device = await BaseReq.buildLoginReq()
    const data = { ...device.toJson(), ...request }
    const result = await apiResultOf(this.api.postTyped(path, readUser, { data }))
    return result.isSuccess && !result.data?.isLogin ? new ApiResult<UserResp>(result.code) : result
  }
}
