import { jsonRecord, member, recordsOrFail, text, truth } from '../../lib_base/util/json_record'

/** How many options a right answer may have. */
export const CompanionQuizQuestionType = { single: 'SINGLE', multiple: 'MULTIPLE' } as const
export type CompanionQuizQuestionType = keyof typeof CompanionQuizQuestionType

export class CompanionQuizOptionResp extends jsonRecord({
  id: text(),
  content: text(),
}) {}

export class CompanionQuizQuestionResp extends jsonRecord({
  id: text(),
  title: text(),
  questionType: member(CompanionQuizQuestionType, 'single'),
  /** '' for a question without a hint. */
  hintText: text(),
  options: recordsOrFail(CompanionQuizOptionResp),
}) {
  /** With its number and its kind, unless the back end has written them already. */
  titleAt(index: number): string {
    const { title, questionType } = this
    const number = /^\d+[：:]/.test(title) ? '' : `${index + 1}：`
    const kind = /[（(]/.test(title) ? '' : `（${questionType === 'multiple' ? '多选' : '单选'}）`
    return `${number}${title}${kind}`
  }
}

/** The quiz about the platform's rules. */
export class CompanionQuizQuestionSetResp extends jsonRecord({
  /** Lets the user answer the first question. */
  quizFlowToken: text(),
  questions: recordsOrFail(CompanionQuizQuestionResp),
}) {}

/** What the back end says of an answer. */
export class CompanionQuizCheckResp extends jsonRecord({
  correct: truth(),
  message: text(),
  quizCompleted: truth(),
  /** Lets the user answer the next question. */
  nextFlowToken: text(),
}) {}
