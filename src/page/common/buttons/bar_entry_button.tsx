import css from './record_entry_button.module.css'

interface RecordEntryButtonProps {
  readonly text: string
  readonly dataKey: string
  readonly onTap: () => void
}

/** Leads from the bar of a wallet to what came and went. */
export const RecordEntryButton = ({ text, dataKey, onTap }: RecordEntryButtonProps) => (
  <button type="button" class={css.button} data-ink="" data-key={dataKey} onClick={onTap}>
    {text}
  </button>
)
