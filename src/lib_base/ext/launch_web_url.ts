import { openLink } from '../../platform/links/link_opener'
import { AppToast } from '../widgets/basic/app_toast'

/** Addresses of the web, of calls and mail, and of the apps that pages hand over to. Others may run code or read files. */
const opensOutside = /^(https?|tel|mailto|alipays?|xhs|xhsdiscover):/i

/** Opens the address outside the app, and says so when that fails. */
export async function launchWebURL(url: string, open = openLink): Promise<void> {
  const address = url.trim()
  const opened = opensOutside.test(address) && (await open(address, 'externalApplication').catch(() => false))
  if (!opened) AppToast.show('打开链接失败！')
}
