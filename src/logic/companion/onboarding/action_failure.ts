import { isHandledByHook, resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'

/** "提交答案失败，请稍后重试", and why, when somebody knows more than that. */
function buildActionErrorMessage(error: unknown, action: string): string {
  const text = `${action}，请稍后重试`
  const reason = resolveErrorMessage(error, '')
  return ['', action, text].includes(reason) ? text : `${text}：${reason}`
}

/** How an action of the onboarding fails. Its `fallback` names what didn't work, such as "提交申请失败". */
export const tellingAction = { afterClose: 'keepQuiet', tell: toastActionFailure } as const

/** Shows nothing of what the session has dealt with already. */
export function toastActionFailure(error: unknown, action: string): void {
  if (!isHandledByHook(error)) AppToast.show(buildActionErrorMessage(error, action))
}
