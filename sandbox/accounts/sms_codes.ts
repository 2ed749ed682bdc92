import { randomInt } from 'node:crypto'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'

const validMs = 5 * 60_000
const intervalMs = 60_000
const maxTries = 5

type CodeScene = 'LOGIN' | 'BIND'

interface Sent {
  /** Empty once it has been used. */
  code: string
  readonly at: number
  tries: number
}

/** Codes sent by SMS. Nobody but the person who started the sandbox sees them, in the terminal. */
export class SmsCodes {
  readonly #sent = new Map<string, Sent>()
  /** When a number got its latest code of a kind, whoever asked for it. */
  readonly #sentAt = new Map<string, number>()
  readonly #sandbox: Sandbox

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
  }

  /** A code serves only its purpose and, where one is signed in, who asked for it. */
  send(mobile: string, scene: CodeScene, userId = ''): void {
    if (!/^1\d{10}$/.test(mobile)) throw new ApiError(400, '手机号格式不正确')
    const now = this.#sandbox.now()
    const last = this.#sentAt.get(`${scene} ${mobile}`) ?? 0
    if (now - last < intervalMs) throw new ApiError(429, '验证码发送过于频繁，请稍后再试')
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.#sentAt.set(`${scene} ${mobile}`, now)
    this.#sent.set(`${scene} ${userId} ${mobile}`, { code, at: now, tries: 0 })
    this.#sandbox.print(`短信 ${mobile}：验证码 ${code}，5 分钟内有效`)
  }

  /** Uses the code up, or throws. */
  check(mobile: string, scene: CodeScene, code: string, userId = ''): void {
    const sent = this.#sent.get(`${scene} ${userId} ${mobile}`)
    if (!sent?.code || this.#sandbox.now() - sent.at >= validMs)
      throw new ApiError(400, '验证码已过期，请重新获取')
    if (sent.tries >= maxTries) throw new ApiError(400, '验证码错误次数过多，请重新获取')
    sent.tries++
    if (sent.code !== code) throw new ApiError(400, '验证码错误')
    sent.code = ''
  }
}
