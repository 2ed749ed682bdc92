import { randomInt } from 'node:crypto'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'

const validMs = 5 * 60_000
const intervalMs = 60_000
const maxTries = 5

interface Sent {
  /** Empty once it has been used. */
  code: string
  readonly at: number
  tries: number
}

/** Codes sent by SMS. Nobody but the person who started the sandbox sees them, in the terminal. */
export class SmsCodes {
  readonly #sent = new Map<string, Sent>()
  readonly #sandbox: Sandbox

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
  }

  /** The scene keeps a code for one purpose from serving another. */
  send(mobile: string, scene: string): void {
    if (!/^1\d{10}$/.test(mobile)) throw new ApiError(400, '手机号格式不正确')
    const now = this.#sandbox.now()
    const last = this.#sent.get(`${scene} ${mobile}`)
    if (last && now - last.at < intervalMs) throw new ApiError(429, '验证码发送过于频繁，请稍后再试')
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.#sent.set(`${scene} ${mobile}`, { code, at: now, tries: 0 })
    this.#sandbox.print(`短信 ${mobile}：验证码 ${code}，5 分钟内有效`)
  }

  /** Uses the code up, or throws. */
  check(mobile: string, scene: string, code: string): void {
    const sent = this.#sent.get(`${scene} ${mobile}`)
    if (!sent?.code || this.#sandbox.now() - sent.at >= validMs)
      throw new ApiError(400, '验证码已过期，请重新获取')
    if (sent.tries >= maxTries) throw new ApiError(400, '验证码错误次数过多，请重新获取')
    sent.tries++
    if (sent.code !== code) throw new ApiError(400, '验证码错误')
    sent.code = ''
  }
}
