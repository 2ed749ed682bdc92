import type { TextController } from '../../../lib_base/controller/text_controller'
import { XTextField, type XTextFieldProps } from '../../../lib_base/widgets/text_field/x_text_field'
import { closePath, LineIcon } from '../icons/line_icon'
import css from './search_field.module.css'

interface SearchFieldProps extends Pick<XTextFieldProps, 'placeholder' | 'enterKeyHint' | 'dataKey'> {
  readonly controller: TextController
  /** With it the field has a button that empties it, found by this key. */
  readonly clearKey?: string
  readonly boxKey?: string
  readonly class?: string
}

/** The field for what is looked for, with its glass. */
export const SearchField = ({ clearKey, boxKey, class: className = '', ...field }: SearchFieldProps) => (
  <div class={`${css.box} ${className}`} data-key={boxKey}>
    <LineIcon path="M16 16l4.5 4.5M18 10.5a7.5 7.5 0 1 1-15 0 7.5 7.5 0 0 1 15 0Z" size={18} />
    <XTextField class={css.field} inputMode="search" enterKeyHint="search" isKept {...field} />
    {clearKey && field.controller.text.trim() !== '' && (
      <button
        type="button"
        class={css.clear}
        aria-label="清空"
        data-key={clearKey}
        // The field keeps the focus, and the phone's keyboard stays.
        onPointerDown={(event) => event.preventDefault()}
        onClick={() => {
          field.controller.text = ''
        }}
      >
        <LineIcon path={closePath} size={12} />
      </button>
    )}
  </div>
)
