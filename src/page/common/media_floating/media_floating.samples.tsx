import type { SampleGroup } from '../../../lib_base/comm/sample'
import { registry } from '../../../lib_base/controller/registry'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { MediaFloatingOverlayService } from '../../../manager/media/media_floating_overlay_service'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import { MediaFloatingLayer } from './media_floating_layer'

let service: MediaFloatingOverlayService | undefined

function floating(): MediaFloatingOverlayService {
  if (!service) {
    service = registry.put(MediaFloatingOverlayService, new MediaFloatingOverlayService())
    appNavigator.overlays.insert(() => <MediaFloatingLayer />)
  }
  return service
}

const showRoom = (speakerName: string) =>
  floating().showLiveRoom(
    {
      routeArgs: new LiveRoomRouteArgs({ roomId: '1' }),
      roomId: '1',
      roomName: '夜聊电台',
      coverUrl: '',
      speakerRtcUserId: speakerName,
      speakerName,
      speakerAvatar: '',
      hasActiveSpeaker: speakerName !== '',
    },
    () => floating().hide(),
    () => AppToast.show('回到语音房'),
  )

export const samples: SampleGroup = {
  title: '最小化的房间和通话',
  samples: [
    { name: '语音房，有人说话', open: () => showRoom('小满') },
    { name: '语音房，安静', open: () => showRoom('') },
    {
      name: '通话',
      open: () =>
        floating().showCall(
          { displayName: '林间有风和一只猫', mediaMode: 'audio', avatarUrl: '', statusText: '02:14' },
          () => floating().hide(),
        ),
    },
  ],
}
