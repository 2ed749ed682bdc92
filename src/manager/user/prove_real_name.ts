import { logger } from '../../lib_base/log/x_log'
import { LostAnswer } from '../../lib_base/net/api_result'
import type { RealNameAuthFormValue } from '../../model/settings/real_name_auth_models'
import type { UserMergeCaller } from '../../model/user/user_merge'
import {
  RealNameAuthSubmitException,
  type RealPersonAuthApiService,
} from '../../service/settings/real_person_auth_api_service'
import type { UserManager } from './user_manager'

type Service = Pick<RealPersonAuthApiService, 'submitAuth' | 'fetchAuthStatus' | 'fetchCurrentUserProfile'>

/**
 * Has the back end check a name, and the user's record say so. Who was verified before has succeeded too; only a
 * refused name fails.
 */
export async function proveRealName(
  users: UserManager,
  service: Service,
  form: RealNameAuthFormValue,
  caller: UserMergeCaller,
): Promise<void> {
  const { session } = users
  try {
    await service.submitAuth(form)
  } catch (error) {
    if (!(await isVerified(service, error))) throw error
    logger.info('实名认证提交流程命中已认证兜底')
  }
  try {
    await session.merge(await service.fetchCurrentUserProfile(), caller)
  } catch (error) {
    logger.error('实名认证刷新用户信息失败，回退本地状态', { error })
    await session.change({ realNameStatus: true })
  }
}

/** Whether the back end has the name after all: from before, or because only its answer was lost. */
async function isVerified(service: Service, error: unknown): Promise<boolean> {
  if (error instanceof RealNameAuthSubmitException) return error.isAlreadyVerified
  if (!(error instanceof LostAnswer)) return false
  const status = await service.fetchAuthStatus().catch(() => undefined)
  return status?.realNameVerified === true
}
