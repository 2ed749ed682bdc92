/*
 * Sends the requests that change how an account is signed in to or that close it. Numbers and
 * codes typed by the user are brought into shape and checked first, so a malformed one is refused
 * with a text and no request goes out. The binding and changing methods share `#askForText`, as
 * they all get a single text back. Closing the account takes two separate calls, a check and an
 * application.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf, type Question } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { digitsOf } from '../../lib_base/util/characters'
import { DisplayFormatters } from '../../lib_base/util/display_formatters'
import { asRecord } from '../../lib_base/util/json_record'
import { type JsonMap, readOptionalText } from '../../lib_base/util/record_reader'
import { BaseReq } from '../../model/auth/base_req'
import type { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import { bindThirdPartyReq } from '../../model/settings/account_requests'
import { LogoffCheckResp } from '../../model/settings/logoff_check_resp'
import { LoginType } from '../../model/user/user_enums'

/** Everything about the account itself. Each request fails with a text for the user. */
export class AccountSecurityGateway {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  async sendBindCode(text: string): Promise<void> {
    // Inside an async method the error for a bad number becomes a rejection, so callers handle it
    // like a failed request.
    const mobile = wholeMobile(text)
    await answerOf(this.api, {
      method: 'post',
      name: '账户安全发送绑定验证码',
      about: aboutMobile(mobile),
      level: 'error',
      path: ApiPaths.auth.sendBindCode,
      data: { mobile },
      fallback: '发送验证码失败，请稍后重试',
    })
  }

  /** Gives the number as the account has it now, as `changeMobile` does. */
  async bindMobile(text: string, code: string): Promise<string> {
    // Checked before the device fields are gathered, so bad input costs no work. The number is
    // looked at first: if both are wrong, the user reads about the number.
    const request = { mobile: wholeMobile(text), code: wholeCode(code) }
    return this.#askForText({
      name: '账户安全绑定手机号',
      about: aboutMobile(request.mobile),
      path: ApiPaths.users.bindMobile,
      data: { ...(await deviceFields()), type: 'SMS', ...request },
      fallback: '绑定手机号失败，请稍后重试',
    })
  }

  async changeMobile(text: string, code: string): Promise<string> {
    const request = { mobile: wholeMobile(text), code: wholeCode(code) }
    return this.#askForText({
      name: '账户安全更换手机号',
      about: aboutMobile(request.mobile),
      path: ApiPaths.users.changeMobile,
      data: request,
      fallback: '更换手机号失败，请稍后重试',
    })
  }

  /** Gives the id by which the account now knows the one at the other platform. */
  async bindThirdParty(type: LoginType, proof: ThirdPartyLoginResult): Promise<string> {
    // Spread after the device fields below, so its own fields win where names coincide.
    const request = bindThirdPartyReq(type, proof)
    // Only the names of the fields go into `about`; the values prove the user's identity at the
    // other platform and stay out of it.
    const parts = Object.keys(request).filter((key) => key !== 'type')
    return this.#askForText({
      name: '账户安全绑定第三方',
      about: `type=${LoginType[type]} has=${parts.join()}`,
      path: ApiPaths.users.bindThirdParty,
      data: { ...(await deviceFields()), ...request },
      fallback: '绑定账号失败，请稍后重试',
    })
  }

  /**
   * Reports whether the account may be closed and closes nothing itself.
   */
  checkLogoff = (): Promise<LogoffCheckResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '账户安全注销条件检查',
      level: 'error',
      path: ApiPaths.users.logoffCheck,
      parser: asRecord(LogoffCheckResp),
      describe: ({ accessible }) => `accessible=${accessible}`,
      fallback: '注销条件检查失败，请稍后重试',
    })

  /**
   * Doesn't run the check itself, and sends `confirmed` as true without asking. The caller has to
   * see to both beforehand.
   */
  applyLogoff = (): Promise<void> =>
    answerOf(this.api, {
      method: 'post',
      name: '账户安全提交注销申请',
      level: 'error',
      path: ApiPaths.users.logoffApply,
      data: { confirmed: true },
      fallback: '提交注销申请失败，请稍后重试',
    })

  /**
   * The method, level and parser come after the spread, so a question can't override them.
   */
  #askForText(question: Omit<Question<string>, 'parser'>): Promise<string> {
    return answerOf(this.api, { ...question, method: 'post', level: 'error', parser: readOptionalText })
  }
}

/**
 * Built anew for each binding; changing the number does without these fields.
 */
const deviceFields = async (): Promise<JsonMap> => (await BaseReq.buildLoginReq()).toJson()
/**
 * Masked, so that the full number appears only in the request body.
 */
const aboutMobile = (mobile: string) => `mobile=${DisplayFormatters.maskMobile(mobile)}`

/**
 * Gives back the digits rather than the typed text, so what was checked is also what is sent.
 * Exactly 11 are accepted; a number with a country code in front is too long and is refused.
 */
function wholeMobile(text: string): string {
  const mobile = digitsOf(text)
  if (mobile.length !== 11) throw new Error('手机号格式不正确')
  return mobile
}

/**
 * Spaces around the code are dropped before the length is checked: ' 1234 ' passes as '1234',
 * while '123' is refused.
 */
function wholeCode(text: string): string {
  const code = text.trim()
  if (code.length !== 4) throw new Error('验证码格式不正确')
  return code
}
