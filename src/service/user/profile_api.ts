/*
 * Sends the profile requests and turns their replies into lists or an updated user. The public
 * methods pick a Call, a path and a parser, and pass them to #list or #update, which both go
 * through settled. There the trace id is made, failures are logged and errors get their text;
 * success is logged by the two callers, since each has something different to tell.
 */
import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiUnauthorizedHandledException } from '../../lib_base/net/api_errors'
import { ApiFailure, type ApiResult } from '../../lib_base/net/api_result'
import { resultOf } from '../../lib_base/net/result_of'
import { readRecords, requireList } from '../../lib_base/util/record_reader'
import type {
  UpdateAvatarReq,
  UpdateBasicInfoReq,
  UpdateInterestSkillsReq,
} from '../../model/auth/auth_requests'
import { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import { RegisterInfoResp } from '../../model/user/register_info_resp'
import type { UserResp } from '../../model/user/user_resp'
import { nextMicros } from '../../platform/clock/clock'
import { readUser } from './current_user_api'

/**
 * The fixed words of one request. Both name and trace are fragments that are put into longer log
 * texts.
 */
interface Call {
  /** As the log names it. */
  readonly name: string
  readonly trace: string
  /** For the user, when the back end gives no reason of its own. */
  readonly failure: string
}

const registerInfo: Call = { name: '注册推荐', trace: 'fetch_register', failure: '获取注册信息失败' }
const interestOptions: Call = { name: '兴趣技能', trace: 'fetch_interest', failure: '获取兴趣技能失败' }
const basicInfo: Call = { name: '更新基础资料', trace: 'update_basic', failure: '更新基础资料失败' }
const avatar: Call = { name: '更新头像', trace: 'update_avatar', failure: '更新头像失败' }
const interests: Call = { name: '更新兴趣技能', trace: 'update_interest', failure: '更新兴趣技能失败' }

/** Reads and changes what the user tells of himself. Every failure carries a text for him. */
export class ProfileApi {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchRegisterInfo(): Promise<readonly RegisterInfoResp[]> {
    return this.#list(registerInfo, ApiPaths.auth.registerInfo, (data) =>
      readRecords(requireList(data), RegisterInfoResp.fromJson),
    )
  }

  /**
   * Options that aren't usable are dropped while parsing, so the logged count doesn't include
   * them.
   */
  fetchInterestOptions(): Promise<readonly InterestCategoryOption[]> {
    return this.#list(interestOptions, ApiPaths.catalogues.interestOptions, (data) =>
      readRecords(requireList(data), InterestCategoryOption.fromJson).filter((option) => option.isUsable),
    )
  }

  updateBasicInfo(request: UpdateBasicInfoReq): Promise<UserResp> {
    return this.#update(basicInfo, ApiPaths.users.updateBasicInfo, request.toJson())
  }

  updateAvatar(request: UpdateAvatarReq): Promise<UserResp> {
    return this.#update(avatar, ApiPaths.users.updateAvatar, request)
  }

  updateInterestSkills(request: UpdateInterestSkillsReq): Promise<UserResp> {
    return this.#update(interests, ApiPaths.users.updateInterestSkills, request)
  }

  async #list<T>(call: Call, path: string, parser: (data: unknown) => readonly T[]): Promise<readonly T[]> {
    const { result, traceId } = await settled(call, this.api.getTyped(path, parser))
    // A successful reply without data counts as an empty list, not as a failure.
    const items = result.data ?? []
    logger.info(`资料完善${call.name}接口成功: traceId=${traceId} count=${items.length}`)
    return items
  }

  async #update(call: Call, path: string, data: object): Promise<UserResp> {
    const { result, traceId } = await settled(call, this.api.postTyped(path, readUser, { data }))
    // Unlike a list, an update must bring back a user, so the data is demanded here with the
    // call's own failure text.
    const user = result.requireData(call.failure)
    logger.info(`资料完善${call.name}接口成功: traceId=${traceId} userId=${user.userId}`)
    return user
  }
}

/**
 * Waits for a request and lets only a successful result through, together with the trace id under
 * which its success is to be logged.
 */
async function settled<T>(
  { name, trace, failure }: Call,
  request: Promise<ApiResult<T>>,
): Promise<{ readonly result: ApiResult<T>; readonly traceId: string }> {
  // The id joins log lines only and isn't sent with the request, which the caller has already
  // made. An avatar update gets 'profile_setup_update_avatar_' followed by the clock's value.
  const traceId = `profile_setup_${trace}_${nextMicros()}`
  const result = await resultOf(request).catch((error: unknown) => {
    // An unauthorized error that was already handled elsewhere becomes a 401 with this call's
    // text, so the caller still has something to show. Other errors go on unchanged.
    throw error instanceof ApiUnauthorizedHandledException ? new ApiFailure(401, failure) : error
  })
  if (!result.isSuccess) {
    const { code, msg = '' } = result
    // Logged before requireSuccess, which is given the failure text and ends the call. The empty
    // default for msg serves this line only.
    logger.warning(`资料完善${name}接口失败: traceId=${traceId} code=${code} msg=${msg}`)
    result.requireSuccess(failure)
  }
  return { result, traceId }
}
