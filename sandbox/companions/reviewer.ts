/** How long the people take who read what companions send in. */
export const REVIEW_MS = 10_000

/** What they have against a text; '' lets it pass. Whoever wants to see a refusal writes "驳回". */
export const objectionTo = (text: string): string =>
  text.includes('驳回') ? '内容不符合平台规范，请修改后重新提交' : ''
