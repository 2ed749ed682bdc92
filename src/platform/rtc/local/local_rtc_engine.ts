import { pageOrigin } from '../../host/page_origin'
import { BrowserRtcEngine } from '../browser_rtc_engine'
import type { RtcEngine } from '../rtc_engine'
import { localRtcStays } from './local_rtc_stay'

/** The sandbox's service lies where the page does. */
export const createLocalRtcEngine = (serviceOrigin = pageOrigin()): RtcEngine =>
  new BrowserRtcEngine(localRtcStays(serviceOrigin))
