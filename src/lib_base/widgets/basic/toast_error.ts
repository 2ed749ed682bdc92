import { errorToastText } from '../../net/exception_handle'
import { AppToast } from './app_toast'

/** Tells why something failed, unless a hook has dealt with that. */
export function toastError(error: unknown, fallback: string): void {
  const text = errorToastText(error, fallback)
  if (text !== undefined) AppToast.show(text)
}
