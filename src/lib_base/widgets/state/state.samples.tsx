/*
 * Shows the three placeholders for loading, nothing there and a failure, the last two also with
 * texts of their own. The views that take a tap share `tapped`, which answers with a toast.
 */
import type { SampleGroup } from '../../comm/sample'
import { AppToast } from '../basic/app_toast'
import { StateBusyWidget, StateEmptyWidget, StateErrorWidget } from './view_state_widget'

const tapped = () => AppToast.show('点按了占位视图')

export const samples: SampleGroup = {
  title: '占位视图',
  samples: [
    { name: '加载中', view: () => <StateBusyWidget /> },
    { name: '暂无数据', view: () => <StateEmptyWidget onPressed={tapped} /> },
    {
      name: '暂无数据（带标题）',
      view: () => <StateEmptyWidget title="还没有订单" message="去首页看看，找一位喜欢的陪玩师吧" />,
    },
    { name: '加载失败', view: () => <StateErrorWidget onPressed={tapped} /> },
    {
      name: '加载失败（带按钮）',
      // The button needs both the label and `onPressed`.
      view: () => <StateErrorWidget title="网络开小差了" actionLabel="重新加载" onPressed={tapped} />,
    },
  ],
}
