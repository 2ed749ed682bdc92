/*
 * Shows the working hours of customer service and a button that opens the service's chat in the
 * web view page. Both the address and the hours come from the cached app config, and the page
 * itself asks for no reload. Without an address the button is disabled.
 */
import { AppConfigManager } from '../../../config/app_config_manager'
import { openPage } from '../../../lib_base/routers/open_page'
import { definePage } from '../../../lib_base/routers/page_entry'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import css from './customer_service_page.module.css'

/**
 * Used three times: in this page's app bar, and as title and fallbackTitle for the web view.
 */
const title = '官方客服'

export const customerServicePage = definePage({
  view() {
    // Read on each render, so a render after the config has arrived picks it up. With no config,
    // {} stands in: url becomes '' and disables the button, and the hours read "暂未配置". An empty
    // string for the hours gives that text too.
    const { customerServiceUrl: url = '', customerServiceWorkTime: workTime } =
      AppConfigManager.instance.cachedConfig ?? {}
    return (
      <main class={css.page} data-key="customer_service_page">
        <CommonAppBar title={title} backgroundColor="transparent" />
        <div class={css.content}>
          <div class={css.hero}>
            <LoadImage
              url="assets/settings/customer_service_mascot.webp"
              width={220}
              height={220}
              dataKey="customer_service_mascot"
            />
          </div>
          <h2 data-key="customer_service_work_time">工作时间：{workTime || '暂未配置'}</h2>
          <XButton
            variant="primaryGradient"
            class={css.contact}
            text="联系企业微信客服（直接聊）"
            width="100%"
            height={56}
            dataKey="customer_service_contact_button"
            disabled={url === ''}
            onPressed={() =>
              void openPage('/webViewPage', { url, title, fallbackTitle: title, preferPageTitle: true })
            }
          />
          <p data-key="customer_service_bottom_hint">无需加好友，直接聊天、发截图</p>
        </div>
      </main>
    )
  },
})
