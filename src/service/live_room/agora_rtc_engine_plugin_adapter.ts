/*
 * Creates one RTC engine on demand, initialises it for live broadcasting and attaches the caller's
 * event handler. The getter throws until an engine has been created, and again once a release has
 * begun.
 */
import type { RtcEngine, RtcEngineEventHandler } from '../../platform/rtc/rtc_engine'

const channelProfile = 'channelProfileLiveBroadcasting'

/** Holds the room's one engine, from its initialisation to its release. */
export class AgoraRtcEnginePluginAdapter {
  #engine: RtcEngine | undefined

  constructor(private readonly createEngine: () => Promise<RtcEngine>) {}

  get engine(): RtcEngine {
    if (!this.#engine) throw new Error('声网 RTC 引擎未初始化')
    return this.#engine
  }

  async initialize(appId: string, handler: RtcEngineEventHandler): Promise<void> {
    this.#engine ??= await this.createEngine()
    await this.#engine.initialize({ appId, channelProfile })
    this.#engine.registerEventHandler(handler)
    await this.#engine.setChannelProfile(channelProfile)
  }

  async release(): Promise<void> {
    // The field is cleared before the wait, so a second release meanwhile finds nothing left to
    // release.
    const engine = this.#engine
    this.#engine = undefined
    await engine?.release()
  }
}
