import type { Route } from '../../../lib_base/routers/route'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { LineIcon, picturePath, videoPath } from '../../common/icons/line_icon'
import css from './dynamic_publish_sheets.module.css'

export type DynamicMediaPickerAction = 'image' | 'video'

/** Asks what a post is to show. */
export const showDynamicMediaPickerSheet = (page: Route) =>
  XDialog.showBottomSheet<DynamicMediaPickerAction>({
    page,
    barrierLabel: '动态媒体选择弹窗',
    builder: (route) => (
      <XBottomDialogSheet surfaceKey="dynamic_publish_media_sheet">
        <div class={css.rows}>
          <MediaOptionTile action="image" icon={picturePath} label="选择图片" route={route} />
          <MediaOptionTile action="video" icon={videoPath} label="选择视频" route={route} />
        </div>
      </XBottomDialogSheet>
    ),
  })

interface MediaOptionTileProps {
  readonly action: DynamicMediaPickerAction
  readonly icon: string
  readonly label: string
  readonly route: Route
}

const MediaOptionTile = ({ action, icon, label, route }: MediaOptionTileProps) => (
  <button
    type="button"
    class={css.row}
    data-ink=""
    data-key={`dynamic_publish_media_option_${action}`}
    onClick={() => route.close(action)}
  >
    <LineIcon path={icon} size={24} />
    {label}
  </button>
)
