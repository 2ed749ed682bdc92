import css from './choice_mark.module.css'

/** At the end of a row of which one can be chosen: a ring, or a tick. */
export const ChoiceMark = ({ isSelected }: { readonly isSelected: boolean }) => (
  <span class={css.mark} data-selected={isSelected}>
    {isSelected && (
      <svg viewBox="0 0 16 16" aria-hidden="true">
        <path d="m4 8.3 2.7 2.7L12 5.5" />
      </svg>
    )}
  </span>
)
