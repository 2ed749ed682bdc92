import { XButton } from '../../../lib_base/widgets/basic/x_button'

interface ProfileSetupPrimaryButtonProps {
  readonly dataKey: string
  readonly label: string
  readonly enabled: boolean
  readonly onTap: () => void
}

/** The one button that leads on, as wide as the page. */
export const ProfileSetupPrimaryButton = ({
  dataKey,
  label,
  enabled,
  onTap,
}: ProfileSetupPrimaryButtonProps) => (
  <XButton
    variant="primaryGradient"
    text={label}
    width="100%"
    dataKey={dataKey}
    disabled={!enabled}
    onPressed={onTap}
  />
)
