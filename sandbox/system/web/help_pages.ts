import type { Sandbox } from '../../core/sandbox'
import { webDocument } from '../../core/web_document'

const questions = [
  [
    '充值后钻石没有到账怎么办？',
    '请先退出钱包再进一次，余额会随之更新。超过 10 分钟仍未到账，请把支付凭证发给我们核对。',
  ],
  [
    '如何申请退款？',
    '在“订单详情”中选择“申请退款”并说明原因。对方 24 小时内未处理，钻石会自动退回；对方拒绝时，可以申请客服介入。',
  ],
  ['怎样成为陪玩师？', '在“我的”页面点击“成为陪玩师”，完成答题、实名认证和技能审核即可接单。'],
  ['遇到骚扰怎么办？', '点击对方主页右上角举报或拉黑，我们会在 24 小时内处理。'],
]

const customerService = webDocument({
  title: '官方客服',
  body: `
<h1>你好，有什么可以帮你？</h1>
<p class="hint">每天 09:00 - 24:00 在线</p>
${questions.map(([question, answer]) => `<details><summary>${question}</summary><p>${answer}</p></details>`).join('')}`,
})

/** Tries out what voice rooms and calls need. */
const deviceCheck = webDocument({
  title: '开黑设备检测',
  body: `
<h1>开黑设备检测</h1>
<p class="hint">说句话，看看队友能不能听见你</p>
<div class="card">
  <video id="picture" playsinline muted autoplay hidden style="width:100%;border-radius:10px;background:#dfe6e4"></video>
  <p id="state">还没有开始检测</p>
  <div style="height:10px;border-radius:5px;background:#e2e8e6;overflow:hidden"><div id="level" style="height:100%;width:100%;transform:scaleX(0);transform-origin:left;background:#23c562"></div></div>
</div>
<button class="button" id="start">开始检测</button>
<button class="button plain" id="done">完成</button>`,
  script: `
const at = (id) => document.getElementById(id)
at('done').onclick = () => VeltranoWebViewBridge.postMessage('close')
at('start').onclick = async () => {
  at('start').disabled = true
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: true })
    at('picture').srcObject = stream
    at('picture').hidden = false
    at('state').textContent = '麦克风和摄像头都正常'
    const sound = new AudioContext()
    const meter = sound.createAnalyser()
    sound.createMediaStreamSource(stream).connect(meter)
    const samples = new Uint8Array(meter.fftSize)
    setInterval(() => {
      meter.getByteTimeDomainData(samples)
      const loudest = Math.max(...samples) - 128
      at('level').style.transform = 'scaleX(' + Math.min(1, loudest / 64) + ')'
    }, 60)
  } catch {
    at('state').textContent = '没有获得权限，无法检测'
    at('start').disabled = false
  }
}`,
})

export function addHelpPages(sandbox: Sandbox): void {
  sandbox.webPage('/customerService', () => customerService)
  sandbox.webPage('/activity/device-check', () => deviceCheck)
  // The app opens this page in a hidden frame, where the web pages of this origin get the right to a device.
  sandbox.webPage('/robots.txt', () => 'User-agent: *\nDisallow: /')
}
