import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import css from './pieces.module.css'

interface SaveButtonProps {
  readonly label: string
  readonly dataKey: string
  readonly isBusy?: boolean
  readonly busyKey?: string
  readonly width?: number
  readonly onTap: () => void
}

/** Ends the editing of a skill, or of a part of it, in the bar of its page. */
export const CompanionSkillSaveButton = (props: SaveButtonProps) => (
  <XButton
    variant="custom"
    class={css.save}
    width={props.width ?? 92}
    height={34}
    borderRadius={17}
    ariaLabel={props.isBusy ? `${props.label}中` : props.label}
    dataKey={props.dataKey}
    disabled={props.isBusy}
    onPressed={props.onTap}
  >
    {props.isBusy ? (
      <span data-key={props.busyKey}>
        <Spinner size={14} stroke={2} />
      </span>
    ) : (
      props.label
    )}
  </XButton>
)
