import { ApiRealNameAuthRequiredHandledException } from '../../lib_base/net/api_errors'
import { isHandledByHook, resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { unknownErrorMessage } from '../../lib_base/net/net_error'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'

/** What a sign-in that broke off says. A refusal must never pass without a word. */
export function failureToast(error: unknown, message: string): void {
  // The verification page has opened and says it all.
  if (error instanceof ApiRealNameAuthRequiredHandledException) return
  const reason = isHandledByHook(error) ? unknownErrorMessage : resolveErrorMessage(error, '')
  AppToast.show(['', unknownErrorMessage].includes(reason) ? message : `${message}：${reason}`)
}
