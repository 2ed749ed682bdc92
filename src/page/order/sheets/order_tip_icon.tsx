import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'

const exclamationMark = (
  <svg viewBox="0 0 14 14" aria-hidden="true">
    <path d="M7 2.5v5.5M7 11v.1" stroke="currentColor" stroke-width="2" stroke-linecap="round" />
  </svg>
)

/** Stands beside the title of a question that deserves a thought. */
export const OrderTipIcon = () => <XDialogGradientIcon icon={exclamationMark} />
