import { ApiResult } from './api_result'
import { ExceptionHandle, isHandledByHook } from './exception_handle'

/**
 * A request that got no reply, as a result with the code and message for the user:
 *
 *   const result = await apiResultOf(ApiClient.instance.getTyped(path, parser))
 *
 * What a hook has dealt with is still thrown: there is nothing more to show for it.
 */
export async function apiResultOf<T>(request: Promise<ApiResult<T>>): Promise<ApiResult<T>> {
  try {
    return await request
  } catch (error) {
    if (isHandledByHook(error)) throw error
    const { code, msg } = ExceptionHandle.handleException(error)
    return new ApiResult<T>(code, undefined, msg, false)
  }
}
