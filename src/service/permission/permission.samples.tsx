/*
 * Offers three scenarios to try by hand, each sent through one shared permission service with its
 * default parts.
 */
import type { SampleGroup } from '../../lib_base/comm/sample'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { AppPermissionScenario } from './app_permission_service'
import { PermissionHandlerAppPermissionService } from './permission_handler_app_permission_service'

const permissions = new PermissionHandlerAppPermissionService()

const sample = (name: string, scenario: AppPermissionScenario) => ({
  name,
  // Only a grant needs a toast here; for the other results the service has already shown a toast
  // or the settings dialog.
  open: async () => {
    if ((await permissions.request(scenario)) === 'granted') AppToast.show('已获得权限')
  },
})

export const samples: SampleGroup = {
  title: '权限',
  samples: [
    sample('录制语音消息', 'chatVoiceRecord'),
    sample('视频通话', 'callVideo'),
    sample('系统通知', 'systemNotification'),
  ],
}
