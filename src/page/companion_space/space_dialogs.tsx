import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { CompanionSpaceLogic } from '../../logic/companion_space/companion_space_logic'
import type { SpacePosts } from '../../logic/companion_space/space_posts'
import css from './space_dialogs.module.css'

export const showScoreTip = ({ isSelfView }: CompanionSpaceLogic) =>
  XDialog.showAlert({
    title: '综合评分',
    message: isSelfView
      ? '该评分由平台根据服务完成、用户评价、履约表现等综合计算，分数越高代表服务表现越稳定。'
      : '暂无综合评分数据',
    confirmText: '我知道了',
  })

export async function showMoreSheet({ relation, openReport }: CompanionSpaceLogic): Promise<void> {
  const { isBlocked } = relation
  const choice = await showActions('companion_space_more_sheet', [
    { text: '举报', value: 'report' },
    { text: isBlocked ? '已拉黑（点击解除）' : '拉黑', value: 'block' },
  ])
  if (choice === 'report') await openReport()
  if (choice === 'block') await (isBlocked ? relation.unblock() : relation.block())
}

/** What one can do with a post of one's own. */
export async function managePost(posts: SpacePosts, postId: string): Promise<void> {
  const choice = await showActions('companion_space_dynamic_manage_sheet', [
    { text: '删除', value: 'delete', isGrave: true, dataKey: 'companion_space_dynamic_delete_action' },
    { text: '取消', dataKey: 'companion_space_dynamic_cancel_action' },
  ])
  if (choice !== 'delete') return
  const isSure = await XDialog.showAlert({
    title: '删除动态',
    message: '删除后该动态将不再展示在我的空间和动态广场。',
    confirmText: '删除',
    cancelText: '取消',
  })
  if (isSure) await posts.delete(postId)
}

interface SheetAction {
  readonly text: string
  readonly value?: string
  readonly isGrave?: boolean
  readonly dataKey?: string
}

const showActions = (surfaceKey: string, actions: readonly SheetAction[]) =>
  XDialog.showBottomSheet<string>({
    builder: (route) => (
      <XBottomDialogSheet surfaceKey={surfaceKey}>
        <div class={css.actions}>
          {actions.map(({ text, value, isGrave, dataKey }) => (
            <button
              key={text}
              type="button"
              class={css.action}
              data-ink=""
              data-grave={isGrave}
              data-key={dataKey}
              onClick={() => route.close(value)}
            >
              {text}
            </button>
          ))}
        </div>
      </XBottomDialogSheet>
    ),
  })
