import { reactive } from './reactive'

/** Whoever keeps a text field's text. */
export interface TextSource {
  text: string
  /** Where the cursor is, for who puts something in there; -1 while there is none. */
  selection?: readonly [start: number, end: number]
}

/** The text of a field that a controller reads and changes. `XTextField` shows and edits it. */
export class TextController implements TextSource {
  @reactive accessor text: string

  constructor(text = '') {
    this.text = text
  }
}

/** For a field whose text a controller keeps in a way of its own. */
export const textSource = (read: () => string, write: (text: string) => void): TextSource => ({
  get text() {
    return read()
  },
  set text(text) {
    write(text)
  },
})
