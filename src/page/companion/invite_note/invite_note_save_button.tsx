/*
 * Draws the save button of the invite note in its two states, both derived from `isSaving`. The
 * flag disables the button, which stops a second tap, and switches the key that the cross-fade
 * goes by.
 */
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import css from './invite_note_save_button.module.css'

interface InviteNoteSaveButtonProps {
  readonly isSaving: boolean
  /**
   * Called without the click event and without its object, so a method passed here must keep its
   * own `this`.
   */
  readonly onTap: () => void
}

/** The button gets wider while it says that it is saving. */
export const InviteNoteSaveButton = ({ isSaving, onTap }: InviteNoteSaveButtonProps) => (
  <button
    type="button"
    class={css.button}
    data-ink=""
    data-key="companion_invite_note_save_button"
    aria-label={isSaving ? '保存中' : '保存'}
    aria-busy={isSaving}
    disabled={isSaving}
    onClick={() => onTap()}
  >
    <CrossFade of={isSaving ? 'saving' : 'idle'}>
      <span class={css.label} data-key={`companion_invite_note_save_${isSaving ? 'saving' : 'idle'}`}>
        {isSaving && (
          <span data-key="companion_invite_note_save_loading">
            <Spinner size={12} stroke={2} />
          </span>
        )}
        {isSaving ? '保存中' : '保存'}
      </span>
    </CrossFade>
  </button>
)
