/*
 * Opens the /rtc socket and hands its connections to the RtcChannels service.
 */
import type { Sandbox } from '../core/sandbox'
import { RtcChannels } from './rtc_channels'

export function install(sandbox: Sandbox): void {
  const channels = sandbox.service(RtcChannels)
  sandbox.socket('/rtc', (socket) => channels.accept(socket))
}
