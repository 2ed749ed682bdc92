import { AppToast } from '../../../lib_base/widgets/basic/app_toast'

/** What a button says whose function isn't built yet. */
export const comesLater = (): void => AppToast.show('这里还在布置，会在之后的版本中开放')
