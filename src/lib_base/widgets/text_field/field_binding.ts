import type { TextSource } from '../../controller/text_controller'
import { keepWhatFits, rewrite, type TextEdit } from './text_edit'

/** How the field writes a text that it shows in its own way, such as an emoji as one character. */
export interface TextSpelling {
  toField(text: string): string
  fromField(value: string): string
}

export interface FieldRules {
  readonly maxLength?: number
  /** The length of the text, not of what the field holds for it. */
  readonly lengthOf: (text: string) => number
  /** Gives the text that is taken in the place of the typed one: only its digits, say, or `before` to refuse it. */
  readonly filter?: (text: string, before: string) => string
  readonly spelling?: TextSpelling
  readonly onChange?: (text: string) => void
}

type Field = HTMLInputElement | HTMLTextAreaElement

/**
 * Keeps a field and its text alike. While the keyboard composes a word the field belongs to it: the text already has
 * what is allowed of the word, and the field is put right when the word is done.
 */
export class FieldBinding {
  field: Field | null = null
  source: TextSource
  rules: FieldRules
  #isComposing = false
  /** The text that the field shows. When the source has another one, that was set from outside. */
  #known = ''
  #knownSelection: TextSource['selection']

  constructor(source: TextSource, rules: FieldRules) {
    this.source = source
    this.rules = rules
  }

  /** Puts the text into the field, unless it came from there. */
  show(): void {
    const { field, source } = this
    if (!field || (this.#isComposing && source.text === this.#known)) return
    this.#known = source.text
    const value = this.#toField(source.text)
    if (field.value !== value) field.value = value
    if (source.selection === this.#knownSelection) return
    this.#knownSelection = source.selection
    const [start, end] = source.selection ?? [-1, -1]
    const at = (offset: number) => this.#toField(source.text.slice(0, offset)).length
    if (start >= 0) field.setSelectionRange(at(start), at(end))
    // Without the focus a field doesn't follow its cursor by itself.
    if (end === source.text.length) field.scrollTo(field.scrollWidth, field.scrollHeight)
  }

  /** Takes what the field holds now, as far as it is allowed. */
  read(): void {
    const { field, source, rules } = this
    if (!field) return
    const before = this.#known
    const edit = this.#allowed({ text: field.value, cursor: field.selectionEnd ?? field.value.length })
    if (!this.#isComposing && field.value !== edit.text) {
      field.value = edit.text
      field.setSelectionRange(edit.cursor, edit.cursor)
    }
    const text = this.#fromField(edit.text)
    this.readSelection()
    if (text === before) return
    source.text = text
    rules.onChange?.(text)
    // The source may have changed the text on taking it.
    this.#known = source.text
    if (source.text !== text) this.show()
  }

  readSelection(): void {
    const { field, source } = this
    if (!field || !source.selection) return
    const at = (offset: number | null) => this.#fromField(field.value.slice(0, offset ?? undefined)).length
    this.#knownSelection = [at(field.selectionStart), at(field.selectionEnd)]
    source.selection = this.#knownSelection
  }

  compose(isComposing: boolean): void {
    this.#isComposing = isComposing
    if (!isComposing) this.read()
  }

  #allowed(typed: TextEdit): TextEdit {
    const { filter, maxLength, lengthOf } = this.rules
    const before = this.#known
    const text = this.#fromField(typed.text)
    const edit = rewrite(typed, this.#toField(filter ? filter(text, before) : text))
    if (maxLength === undefined) return edit
    return keepWhatFits(this.#toField(before), edit, maxLength, (value) => lengthOf(this.#fromField(value)))
  }

  #toField(text: string): string {
    return this.rules.spelling?.toField(text) ?? text
  }

  #fromField(value: string): string {
    return this.rules.spelling?.fromField(value) ?? value
  }
}
