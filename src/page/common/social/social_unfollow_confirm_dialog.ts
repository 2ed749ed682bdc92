import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'

/** Asks before the user stops following somebody. */
export const showSocialUnfollowConfirmDialog = (onConfirm: () => void) =>
  XDialog.showAlert({
    title: '取消关注',
    message: '确认要取消关注Ta吗？',
    confirmText: '确认',
    cancelText: '继续关注',
    onConfirm,
  })
