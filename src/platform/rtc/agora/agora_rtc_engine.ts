import AgoraRTC from 'agora-rtc-sdk-ng/min'
import { BrowserRtcEngine } from '../browser_rtc_engine'
import type { RtcEngine } from '../rtc_engine'
import { agoraRtcStays } from './agora_rtc_stay'

/** Its console lines below errors. */
AgoraRTC.setLogLevel(3)

export const createAgoraRtcEngine = (): RtcEngine => new BrowserRtcEngine(agoraRtcStays(AgoraRTC))
