import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { openWebPage } from '../../lib_base/routers/open_web_page'
import { loggableAddress } from '../../lib_base/util/address'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'

/** Opens an agreement inside the app, on top of whatever is open. */
export function openAgreementPage(title: string, address: string): void {
  const url = address.trim()
  if (url === '') {
    logger.warning(`auth agreement open failed: title=${title}, reason=url empty`)
    AppToast.show(`《${title}》链接未配置`)
    return
  }
  logger.info(`auth agreement open: title=${title}, url=${loggableAddress(url)}`)
  void openWebPage(url, title, { allowDuplicates: true })
}

export const openUserAgreement = () => openAgreementPage('用户协议', AppApiConfig.userAgreementUrl)
export const openPrivacyPolicy = () => openAgreementPage('隐私政策', AppApiConfig.privacyPolicyUrl)
