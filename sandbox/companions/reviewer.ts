import type { Sandbox } from '../core/sandbox'

/** What is said to whoever is refused without a reason. */
export const usualObjection = '内容不符合平台规范，请修改后重新提交'

/** Reads what companions send in, unless whoever runs the sandbox has decided before. */
export class Reviewer {
  readonly rules
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.rules = sandbox.world.value('companion_review_rules', () => ({ reviewAfterSeconds: 10 }))
  }

  /** Undefined while somebody can still decide; else what there is against a text, or '' where it may pass. */
  verdictOn(text: string, submittedAt: number): string | undefined {
    if (submittedAt + this.rules.value.reviewAfterSeconds * 1000 > this.#now()) return undefined
    // So a refusal can be seen without a reviewer, too.
    return text.includes('驳回') ? usualObjection : ''
  }

  /** "10秒内" */
  get timeText(): string {
    const seconds = this.rules.value.reviewAfterSeconds
    if (seconds < 120) return `${seconds}秒内`
    return seconds < 7200 ? `${Math.ceil(seconds / 60)}分钟内` : `${Math.ceil(seconds / 3600)}小时内`
  }
}
