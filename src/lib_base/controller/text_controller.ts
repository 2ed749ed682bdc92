import { reactive } from './reactive'

/**
 * The text of a field that a controller reads and changes. The view binds it:
 *
 *   <input value={field.text} onInput={(event) => { field.text = event.currentTarget.value }} />
 *
 * The browser puts the cursor at the end of a text that was set from outside.
 */
export class TextController {
  @reactive accessor text: string

  constructor(text = '') {
    this.text = text
  }
}
