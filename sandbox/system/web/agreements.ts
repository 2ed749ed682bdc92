import type { Sandbox } from '../../core/sandbox'
import { webDocument } from '../../core/web_document'
import { fenPerDiamond } from '../../wallet/diamonds'
import { commissionRate } from '../../wallet/income'

type Section = readonly [heading: string, ...paragraphs: string[]]

interface Agreement {
  readonly title: string
  readonly opening: string
  readonly sections: readonly Section[]
}

const agreements: Readonly<Record<string, Agreement>> = {
  '/userAgreement': {
    title: '用户协议',
    opening:
      '欢迎使用玩伴。在注册和使用之前，请先了解我们之间的约定，并阅读<a href="/privacyPolicy">《隐私政策》</a>。',
    sections: [
      [
        '账号',
        '一个手机号对应一个账号。请妥善保管验证码，不要把账号借给他人使用。',
        '你可以随时在“设置 - 账户与安全”中注销账号。注销后，资料、余额和记录将无法恢复。',
      ],
      [
        '服务',
        '玩伴提供游戏陪玩、语音房、聊天和通话等服务。下单前请确认服务内容、时长和价格；订单金额在你确认完成后才会结算给对方。',
      ],
      [
        '彼此尊重',
        '不骚扰、不辱骂、不传播违法或低俗内容，不引导私下交易。遇到让你不舒服的情况，请使用举报和拉黑功能，我们会尽快处理。',
      ],
      [
        '未成年人',
        '未满 18 周岁的用户请在监护人陪同下使用，并开启青少年模式。我们不向未成年人提供充值和打赏服务。',
      ],
      ['变更', '协议更新时，我们会在应用内提示。如果你不同意新的内容，可以停止使用并注销账号。'],
    ],
  },
  '/privacyPolicy': {
    title: '隐私政策',
    opening: '我们只收集提供服务所必需的信息，并告诉你它们用在哪里。',
    sections: [
      [
        '我们收集什么',
        '登录时：手机号或第三方账号标识。使用时：你主动填写的资料、发布的内容、订单与互动记录。',
        '为了账号安全和排查问题：设备型号、系统版本、应用版本和设备标识。这些信息在你同意本政策之后才会读取。',
      ],
      [
        '权限',
        '相机、相册、麦克风和通知只在你使用对应功能时申请。拒绝不会影响其他功能，你可以随时在系统设置中关闭。',
      ],
      [
        '共享',
        '未经你的同意，我们不会把个人信息提供给第三方。支付、实名认证等环节只传递完成该项服务所必需的信息。',
      ],
      ['你的权利', '你可以查看、修改和删除自己的资料，也可以注销账号。注销后我们会删除或匿名化你的信息。'],
      ['联系我们', '如有疑问，请在“我的 - 官方客服”中联系我们。'],
    ],
  },
  '/payAgreement': {
    title: '用户提现规则',
    opening: '你在玩伴获得的收入可以提现到自己的账户。',
    sections: [
      ['账户', '提现账户必须是本人的，并完成签约。资料与本人不符时，提现会被拒绝，金额退回你的收入。'],
      ['次数与额度', '每天可提现一次，金额为整数元。每月的额度以提现页的提示为准。'],
      ['到账', '审核通过后由第三方平台打款，实际到账金额以扣除税费后为准。'],
    ],
  },
  '/rechargeAgreement': {
    title: '充值服务协议',
    opening: '钻石是玩伴内使用的虚拟货币，用于下单、送礼和购买装扮。',
    sections: [
      ['充值', '充值成功后，钻石会立即计入账户。若支付成功但未到账，请稍等片刻或联系客服，我们会核对订单。'],
      ['使用', '钻石不能兑换现金，也不能转让给他人。订单取消或退款时，对应的钻石会退回你的账户。'],
      ['理性消费', '请根据自己的情况量力而行。未成年人不得充值；监护人可凭证明申请退款。'],
    ],
  },
  '/companionCodeOfConduct': {
    title: '陪玩师行为守则',
    opening: '好的陪伴从守时、真诚和尊重开始。',
    sections: [
      ['接单', '按约定的时间上线，如实描述自己的段位和技能。临时有事请提前和对方沟通。'],
      ['服务中', '保持友善，不代练、不使用外挂、不中途离开。不索要额外打赏，不引导用户在平台之外交易。'],
      [
        '收入',
        `订单和礼物按每钻${fenPerDiamond / 100}元折算，平台收取${commissionRate * 100}%服务费，其余计入你的收入：订单在完成时，礼物在收到时。对方使用的优惠券由平台承担。`,
      ],
      ['边界', '拒绝任何低俗、危险或违法的要求。感到不适时可以立即结束服务并举报，平台会保护你。'],
      ['违规', '视情节给予提醒、暂停接单或取消陪玩师资格的处理。'],
    ],
  },
}

export function addAgreements(sandbox: Sandbox): void {
  for (const [path, agreement] of Object.entries(agreements)) {
    const page = webDocument({ title: agreement.title, body: bodyOf(agreement) })
    sandbox.webPage(path, () => page)
  }
}

const bodyOf = ({ title, opening, sections }: Agreement): string => `
<h1>${title}</h1>
<p class="hint">更新于 2026 年 1 月 1 日</p>
<p>${opening}</p>
${sections
  .map(
    ([heading, ...rest], at) =>
      `<h2>${at + 1}. ${heading}</h2>${rest.map((text) => `<p>${text}</p>`).join('')}`,
  )
  .join('')}`
