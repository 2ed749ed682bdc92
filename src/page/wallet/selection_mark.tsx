import css from './selection_mark.module.css'

/** A green disc with a tick, or an empty ring. */
export const SelectionMark = ({ isSelected }: { readonly isSelected: boolean }) => (
  <svg class={css.mark} data-selected={isSelected} viewBox="0 0 18 18" aria-hidden="true">
    <circle cx="9" cy="9" r="8" />
    {isSelected && <path d="m5.5 9.2 2.5 2.5 4.6-5" />}
  </svg>
)
