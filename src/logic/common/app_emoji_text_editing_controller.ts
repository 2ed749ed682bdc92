import { reactive } from '../../lib_base/controller/reactive'
import { TextController } from '../../lib_base/controller/text_controller'
import {
  type AppEmojiEntry,
  deleteAppEmojiBeforeSelection,
  insertAppEmojiToken,
  type TextFieldValue,
} from '../../model/common/app_emoji'

/**
 * The text of a field that can hold emoji. It is the plain text with tokens, as it is sent and stored; the field
 * shows each token as one picture.
 */
export class AppEmojiTextEditingController extends TextController {
  /** Where the cursor is, in the plain text; -1 while the field has none. */
  @reactive accessor selection: readonly [start: number, end: number] = [-1, -1]

  get value(): TextFieldValue {
    const [start, end] = this.selection
    return { text: this.text, start, end }
  }

  set value({ text, start, end }: TextFieldValue) {
    this.text = text
    this.selection = [start, end]
  }

  insertEmoji(entry: AppEmojiEntry): void {
    this.value = insertAppEmojiToken(this.value, entry)
  }

  deleteBeforeSelection(): void {
    this.value = deleteAppEmojiBeforeSelection(this.value)
  }
}
