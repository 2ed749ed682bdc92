import css from './bar_entry_button.module.css'

interface BarEntryButtonProps {
  readonly text: string
  readonly dataKey: string
  readonly onTap: () => void
}

/** Leads from a page's bar to what belongs to it. */
export const BarEntryButton = ({ text, dataKey, onTap }: BarEntryButtonProps) => (
  <button type="button" class={css.button} data-ink="" data-key={dataKey} onClick={() => onTap()}>
    {text}
  </button>
)
