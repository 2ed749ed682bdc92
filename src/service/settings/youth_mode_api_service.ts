import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import type { ApiClient } from '../../lib_base/net/api_client'
import { readText } from '../../lib_base/util/record_reader'

/**
 * Switches youth mode: on while it is off, off for who knows its password. Gives the digest that counts from now on, if
 * the back end says one. Fails with a text for the user.
 */
export const switchYouthMode = (passwordHash: string, api: ApiClient): Promise<string> =>
  answerOf(api, {
    method: 'post',
    name: '青少年模式提交',
    path: ApiPaths.users.youthMode,
    data: { password: passwordHash },
    parser: (data) => readText(data),
    whenEmpty: '',
    fallback: '青少年模式保存失败，请稍后重试',
  })
