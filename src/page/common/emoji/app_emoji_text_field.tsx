/*
 * Wraps XTextField with a look that turns tokens into private characters on the way into the field
 * and back into tokens on the way out. The caller's other props pass through, but the look can't
 * be replaced.
 */
import { assetUrl } from '../../../lib_base/util/asset_url'
import {
  type TextLook,
  XTextField,
  type XTextFieldProps,
} from '../../../lib_base/widgets/text_field/x_text_field'
import type { AppEmojiTextEditingController } from '../../../logic/common/app_emoji_text_editing_controller'
import css from './app_emoji.module.css'
import { emojiOf, splitCharacters, toCharacters, toTokens } from './emoji_characters'

export interface AppEmojiTextFieldProps extends Omit<XTextFieldProps, 'controller' | 'look'> {
  readonly controller: AppEmojiTextEditingController
}

/** A text field that shows emoji. Its limit counts the text as it is sent, where an emoji is a token such as [微笑]. */
export const AppEmojiTextField = (props: AppEmojiTextFieldProps) => (
  <XTextField {...props} look={look} class={[css.field, props.class].filter(Boolean).join(' ')} />
)

const look: TextLook = {
  toField: toCharacters,
  fromField: toTokens,
  // The character stays in its span as text, so the drawn pieces together still equal the field's
  // text; the picture is only a background.
  draw: (characters) =>
    splitCharacters(characters).map((piece, at) => {
      // This looks at the first character alone, which is enough because a piece is either words
      // or one emoji character. For 好 the index is negative, so there is no entry and the piece is
      // drawn as it is.
      const entry = emojiOf(piece)
      if (!entry) return piece
      return (
        <span
          key={at}
          class={css.typed}
          data-key={`app_emoji_input_${entry.id}_${at}`}
          style={{ backgroundImage: `url("${assetUrl(entry.assetPath)}")` }}
        >
          {piece}
        </span>
      )
    }),
}
