import { registry } from '../../../lib_base/controller/registry'
import { DraggableFloatWidget } from '../../../lib_base/widgets/draggable/draggable_float_widget'
import {
  type DraggableFloatWidgetBaseConfig,
  draggableFloatDefaults,
} from '../../../lib_base/widgets/draggable/float_bounds'
import { MediaFloatingOverlayService } from '../../../manager/media/media_floating_overlay_service'
import { CallMiniOverlayCard } from './call_mini_overlay_card'
import { LiveRoomMiniOverlayPill } from './live_room_mini_overlay_pill'

const roomPlace: DraggableFloatWidgetBaseConfig = {
  ...draggableFloatDefaults,
  initFromTop: true,
  initVerticalOffset: 463,
  marginBottom: 96,
}
const callPlace: DraggableFloatWidgetBaseConfig = {
  ...draggableFloatDefaults,
  initFromTop: false,
  initVerticalOffset: 172,
  marginBottom: 24,
}

/** Draws the minimised room or call that the service holds, above all pages. */
export function MediaFloatingLayer() {
  const shown = registry.tryFind(MediaFloatingOverlayService)?.shown
  if (shown?.kind === 'liveRoom')
    return (
      <DraggableFloatWidget key={shown.id} width={106} height={36} config={roomPlace}>
        <LiveRoomMiniOverlayPill data={shown.data} onRestore={shown.onRestore} onClose={shown.onClose} />
      </DraggableFloatWidget>
    )
  if (shown?.kind === 'call')
    return (
      <DraggableFloatWidget key={shown.id} width={100} height={160} config={callPlace}>
        <CallMiniOverlayCard data={shown.data} onTap={shown.onTap} />
      </DraggableFloatWidget>
    )
  return null
}
