/*
 * Puts a spinner and a message into the dialog frame, with no close button and no area beside it
 * to tap.
 */
import { Spinner } from '../basic/spinner'
import css from './progress_dialog.module.css'
import { XDialogShell } from './x_dialog_shell'

export const ProgressDialog = ({ message }: { message: string }) => (
  <XDialogShell surfaceKey="progress_dialog_surface" width={120} contentPadding={0} backgroundColor="#3a3a3a">
    <div class={css.progress}>
      <Spinner size={15} stroke={1.5} />
      <p>{message}</p>
    </div>
  </XDialogShell>
)
