/*
 * Sends the profile requests through answerOf, which is given the path, the parser and the words
 * for logs and failures. The list and update methods share #list and #update, which put the
 * caller's name in front of the call's and pass the answer through orFailure. editProfile goes to
 * answerOf directly, with a name and trace of its own. No state is kept between calls.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiUnauthorizedHandledException } from '../../lib_base/net/api_errors'
import { ApiFailure, type Parser } from '../../lib_base/net/api_result'
import { asRecords } from '../../lib_base/util/json_record'
import type {
  EditProfileReq,
  UpdateAvatarReq,
  UpdateBasicInfoReq,
  UpdateInterestSkillsReq,
} from '../../model/auth/auth_requests'
import { type InterestCategoryOption, readUsableOptions } from '../../model/companion/skill_catalogue'
import { RegisterInfoResp } from '../../model/user/register_info_resp'
import type { UserResp } from '../../model/user/user_resp'
import { readUser } from './current_user_api_service'

/**
 * The fixed words of one request; #named completes name and trace with those of the asking page.
 */
interface Call {
  /** As the log names it. */
  readonly name: string
  readonly trace: string
  /** For the user, when the back end gives no reason of its own. */
  readonly fallback: string
}

const registerInfo: Call = { name: '注册推荐', trace: 'fetch_register', fallback: '获取注册信息失败' }
const interestOptions: Call = { name: '兴趣技能', trace: 'fetch_interest', fallback: '获取兴趣技能失败' }
const basicInfo: Call = { name: '更新基础资料', trace: 'update_basic', fallback: '更新基础资料失败' }
const avatar: Call = { name: '更新头像', trace: 'update_avatar', fallback: '更新头像失败' }
const interests: Call = { name: '更新兴趣技能', trace: 'update_interest', fallback: '更新兴趣技能失败' }

/** The page that asks: log lines and trace ids begin with its name. */
interface Caller {
  readonly name: string
  readonly trace: string
}

/** Reads and changes what the user tells of himself. Every failure carries a text for him. */
export class ProfileApiService {
  /**
   * Without a caller the requests are logged as those of the '资料完善' page.
   */
  constructor(
    private readonly api: ApiClient = ApiClient.instance,
    private readonly caller: Caller = { name: '资料完善', trace: 'profile_setup' },
  ) {}

  fetchRegisterInfo(): Promise<readonly RegisterInfoResp[]> {
    return this.#list(registerInfo, ApiPaths.auth.registerInfo, asRecords(RegisterInfoResp))
  }

  fetchInterestOptions(): Promise<readonly InterestCategoryOption[]> {
    // readUsableOptions does the parsing, so the count that #list describes is that of the options
    // it returns.
    return this.#list(interestOptions, ApiPaths.catalogues.interestOptions, readUsableOptions)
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

  /**
   * Publishes the edited profile. It uses neither #named nor orFailure: the caller's prefix
   * doesn't appear in its name, and a handled unauthorized error isn't turned into an ApiFailure
   * here.
   */
  editProfile(request: EditProfileReq): Promise<UserResp> {
    return answerOf(this.api, {
      method: 'post',
      name: '资料编辑发布接口',
      trace: 'profile_edit_publish',
      path: ApiPaths.users.editProfile,
      data: request.toJson(),
      parser: readUser,
      describe: (user) => `userId=${user.userId}`,
      fallback: '资料发布失败',
    })
  }

  #list<T>(call: Call, path: string, parser: Parser<readonly T[]>): Promise<readonly T[]> {
    const describe = (items: readonly T[]) => `count=${items.length}`
    // whenEmpty gives lists an empty array to fall back on; #update passes no such value, as there
    // is no user to put in its place.
    return orFailure(
      call,
      answerOf(this.api, { ...this.#named(call), path, parser, describe, whenEmpty: [] }),
    )
  }

  #update(call: Call, path: string, data: object): Promise<UserResp> {
    const describe = (user: UserResp) => `userId=${user.userId}`
    // Because the object is built apart from the call, as const is needed to keep method as the
    // literal 'post' and not any string.
    const request = { method: 'post', path, data, parser: readUser, describe } as const
    return orFailure(call, answerOf(this.api, { ...this.#named(call), ...request }))
  }

  /**
   * Builds the part of the request that depends on who asks. With the default caller, the avatar
   * call is named '资料完善更新头像接口' and traced as 'profile_setup_update_avatar'.
   */
  #named({ name, trace, fallback }: Call) {
    const { caller } = this
    return { name: `${caller.name}${name}接口`, trace: `${caller.trace}_${trace}`, fallback }
  }
}

/** The form tells of its failure even when the user has already been told that the session is over. */
const orFailure = <T>({ fallback }: Call, answer: Promise<T>): Promise<T> =>
  answer.catch((error: unknown) => {
    // Just the handled unauthorized error is replaced, by a 401 with the call's fallback text. Any
    // other error is thrown on as it came.
    throw error instanceof ApiUnauthorizedHandledException ? new ApiFailure(401, fallback) : error
  })
