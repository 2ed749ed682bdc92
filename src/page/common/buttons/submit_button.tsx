/*
 * A full-width button that passes disabled on both while isSubmitting holds and when the caller
 * asks for it, and swaps its text for a progress label meanwhile.
 */
import { XButton } from '../../../lib_base/widgets/basic/x_button'

interface SubmitButtonProps {
  readonly text: string
  readonly isSubmitting: boolean
  readonly disabled: boolean
  readonly dataKey: string
  readonly onSubmit: () => void
}

/** Sends what a page has filled in. */
export const SubmitButton = ({ text, isSubmitting, disabled, dataKey, onSubmit }: SubmitButtonProps) => (
  <XButton
    variant="primaryGradient"
    width="100%"
    text={isSubmitting ? '提交中...' : text}
    disabled={isSubmitting || disabled}
    dataKey={dataKey}
    onPressed={onSubmit}
  />
)
