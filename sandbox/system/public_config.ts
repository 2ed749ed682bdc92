import type { Call } from '../core/api'
import type { Sandbox } from '../core/sandbox'

/** What the app learns at its start. The keys are those of the sandbox's own IM, RTC and sign-in services. */
const initial = () => ({
  customerEmail: 'service@example.com',
  customerServiceUrl: '/customerService',
  customerServiceWorkTime: '每天 09:00 - 24:00',
  yidunBusinessId: 'sandbox-one-click',
  rongCloudConfig: { appKey: 'sandbox-im', naviServer: '', fileServer: '', mediaServer: '' },
  agoraConfig: { appId: 'sandbox-rtc' },
  wechatConfig: { appId: 'sandbox-wechat', universalLink: '' },
  qqConfig: { appId: 'sandbox-qq', universalLink: '' },
  douyinConfig: { appId: 'sandbox-douyin', universalLink: '' },
  mediaPlaybackConfig: { androidOrdinaryMp4RenderMode: 'TEXTURE_VIEW' },
  giftRewardLimitConfig: {
    enabled: true,
    singleWarnDiamond: 1000,
    singleConfirmDiamond: 3000,
    singleLimitDiamond: 5000,
    dailyWarnDiamond: 8000,
    dailyLimitDiamond: 10000,
  },
})

export class PublicConfig {
  readonly stored
  readonly #sandbox: Sandbox

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.stored = sandbox.world.value('public_config', initial)
  }

  /** An address without a host is a page of the sandbox itself. */
  answer({ request }: Call): unknown {
    const { customerServiceUrl: url } = this.stored.value
    const customerServiceUrl = url.startsWith('/') ? this.#sandbox.webUrl(request, url) : url
    return { ...this.stored.value, customerServiceUrl }
  }
}
