import AgoraRTC from 'agora-rtc-sdk-ng/min'
import { BrowserRtcEngine } from '../browser_rtc_engine'
import type { RtcEngine } from '../rtc_engine'
import { agoraRtcStays } from './agora_rtc_stay'

/** The kit writes only errors to the console. */
AgoraRTC.setLogLevel(3)

const openStay = agoraRtcStays(AgoraRTC)

export const createAgoraRtcEngine = (): RtcEngine => new BrowserRtcEngine(openStay)
