/*
 * Lists dialog and sheet samples, each with an open callback that shows one variant through
 * XDialog. Where the answer matters, the promise goes to tellResult, which puts it in a toast once
 * the dialog has closed; other entries leave the result unread. The rows helper fills sheets with
 * as many lines as a sample needs to be short, tall or scrolling.
 */
import { useState } from 'preact/hooks'
import type { SampleGroup } from '../../comm/sample'
import { TextController } from '../../controller/text_controller'
import { appNavigator } from '../../routers/navigator'
import { AppToast } from '../basic/app_toast'
import fieldCss from '../text_field/text_field.samples.module.css'
import { XTextField } from '../text_field/x_text_field'
import { XBottomDialogSheet } from './x_bottom_dialog_sheet'
import { XDialog } from './x_dialog'

const long =
  '为了给你带来更好的陪玩体验，我们更新了用户协议与隐私政策。请在继续使用之前仔细阅读全部内容，包括我们如何收集、使用和保护你的个人信息。'

const rows = (count: number) =>
  Array.from({ length: count }, (_, index) => (
    <p key={index} style={{ padding: '14px 24px' }}>
      第 {index + 1} 行
    </p>
  ))

/**
 * Created once for the module, so the input sheet gets the same controller at each opening.
 */
const remark = new TextController()

/**
 * String() makes answers without text visible too: an alert left by the back key resolves to
 * undefined and shows as "结果：undefined".
 */
const tellResult = async (result: Promise<unknown>) => AppToast.show(`结果：${String(await result)}`)

function GrowingSheet() {
  // Going from 2 to 7 rows makes the sheet taller, which its size observer turns into a glide of
  // 220 ms. Pressing the same button twice sets the same count, so the height stays and nothing
  // moves.
  const [count, setCount] = useState(2)
  return (
    <XBottomDialogSheet
      title="高度会变"
      animateSizeMs={220}
      actions={[
        { text: '收起', variant: 'dialogSecondary', onPressed: () => setCount(2) },
        { text: '展开', variant: 'dialogPrimary', onPressed: () => setCount(7) },
      ]}
    >
      {rows(count)}
    </XBottomDialogSheet>
  )
}

export const samples: SampleGroup = {
  title: '弹窗',
  samples: [
    {
      name: '提示框',
      open: () =>
        tellResult(
          XDialog.showAlert({
            title: '退出登录',
            message: '退出后将无法收到新的消息和订单提醒',
            cancelText: '取消',
            confirmText: '确认退出',
          }),
        ),
    },
    {
      name: '一个按钮',
      // Leaving out cancelText drops the cancel button, and the two flags drop the tap area and
      // the close button, so the confirm button is the only thing drawn that can close it.
      open: () =>
        tellResult(
          XDialog.showAlert({
            title: '登录已失效',
            message: '你的账号已在其他设备登录，请重新登录',
            confirmText: '重新登录',
            barrierDismissible: false,
            showCloseButton: false,
          }),
        ),
    },
    {
      name: '很长的文字',
      open: () =>
        XDialog.showAlert({
          title: '用户协议与隐私政策更新通知以及其他重要说明',
          message: Array(8).fill(long).join('\n'),
          cancelText: '不同意并退出应用',
          confirmText: '同意并继续',
        }),
    },
    {
      name: '底部弹窗',
      // With dismissValue false, a sheet that goes without a result still answers false, so the
      // toast never shows undefined here.
      open: () =>
        tellResult(
          XDialog.showBottomSheet({
            barrierLabel: '选择',
            dismissValue: false,
            builder: (route) => (
              <XBottomDialogSheet
                title="选择技能"
                actions={[{ text: '确定', variant: 'dialogPrimary', onPressed: () => route.close(true) }]}
              >
                {rows(4)}
              </XBottomDialogSheet>
            ),
          }),
        ),
    },
    {
      name: '长列表弹窗',
      // No dismissValue is given, so the cancel button and a dismissal both end in undefined; only
      // the confirm button gives true.
      open: () =>
        XDialog.showBottomSheet({
          builder: (route) => (
            <XBottomDialogSheet
              title="选择技能"
              scrollableBody
              maxHeightFactor={0.82}
              actions={[
                { text: '取消', variant: 'dialogSecondary', onPressed: () => route.close() },
                { text: '确定', variant: 'dialogPrimary', onPressed: () => route.close(true) },
              ]}
            >
              {rows(40)}
            </XBottomDialogSheet>
          ),
        }),
    },
    {
      name: '不肯关闭的弹窗',
      open: () => {
        // The promise settles only when the sheet closes, so awaiting it here would delay the
        // interception below until it was too late.
        void XDialog.showBottomSheet({
          builder: (route) => (
            <XBottomDialogSheet
              title="提交中"
              actions={[{ text: '完成', variant: 'dialogPrimary', onPressed: () => route.close(true) }]}
            >
              {rows(4)}
            </XBottomDialogSheet>
          ),
        })
        // Must follow the call above: showCustom runs up to its first await at once, so the new
        // sheet is already the top route.
        appNavigator.top?.interceptBack(() => true)
      },
    },
    { name: '高度会变的弹窗', open: () => XDialog.showBottomSheet({ builder: () => <GrowingSheet /> }) },
    {
      name: '输入弹窗',
      open: () =>
        XDialog.showBottomSheet({
          // The result only says that the save button was pressed; the text itself stays in
          // remark. The body keeps its full top padding of 16, as the title gives the sheet a
          // header.
          builder: (route) => (
            <XBottomDialogSheet
              title="填写备注"
              bodyPadding={{ left: 24, top: 16, right: 24 }}
              actions={[{ text: '保存', variant: 'dialogPrimary', onPressed: () => route.close(true) }]}
            >
              <XTextField
                controller={remark}
                class={fieldCss.box}
                lines={[3, 5]}
                placeholder="写点什么"
                maxLength={40}
                counterKey="sample_remark_counter"
                autofocus
              />
            </XBottomDialogSheet>
          ),
        }),
    },
    {
      name: '加载框',
      open: () => {
        // This gives the route at once, not a promise. The dialog cannot be dismissed, so the
        // timer has to close it; the route may be undefined, hence the optional call.
        const loading = XDialog.showLoading('加载中...')
        setTimeout(() => loading?.close(), 2000)
      },
    },
  ],
}
