import { openLink } from '../../platform/links/link_opener'
import { showToast } from '../widgets/basic/app_toast'

/** Opens the address outside the app, and says so when that fails. */
export async function launchWebURL(url: string, open = openLink): Promise<void> {
  const opened = await open(url, 'externalApplication').catch(() => false)
  if (!opened) showToast('打开链接失败！')
}
