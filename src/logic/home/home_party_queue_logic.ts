import { BaseLogic } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { preparePage } from '../../lib_base/routers/open_page'
import { enterLiveRoom } from '../../manager/live_room/live_room_entrance'
import type { LiveRoomPartyListItem } from '../../model/live_room/lists/live_room_party_list'
import { picturesLoaded } from '../../platform/image_cache/pictures_loaded'
import { LiveRoomApiGateway } from '../../service/live_room/live_room_api_gateway'

/** How many rooms come at once. */
const firstPage = 20

/** The voice-room tab: the rooms that are open now. */
export class HomePartyQueueLogic extends BaseLogic {
  readonly rooms: PagedList<LiveRoomPartyListItem>

  constructor(gateway: Pick<LiveRoomApiGateway, 'fetchPartyRoomPage'> = new LiveRoomApiGateway()) {
    super({ viewState: 'idle' })
    this.rooms = new PagedList(
      this,
      async (wanted = 1) => {
        const { list, page, noMore } = await gateway.fetchPartyRoomPage(wanted)
        return { items: list, next: noMore ? undefined : page + 1 }
      },
      {
        name: '首页派对列表',
        idOf: ({ roomId }) => roomId,
        fallback: {
          first: '派对列表加载失败',
          refresh: '派对列表刷新失败',
          more: '加载更多失败，请稍后重试',
        },
      },
    )
  }

  protected override onInit(): void {
    super.onInit()
    void this.rooms.load()
  }

  /** Loads the code of a room's page: whoever looks at rooms enters one. */
  protected override onReady(): void {
    super.onReady()
    void picturesLoaded().then(() => preparePage('/live-room'))
  }

  /** People come and go. Who reads further down isn't disturbed. */
  lookAgain = (): void => {
    if (this.rooms.items.length <= firstPage) void this.rooms.refresh()
  }

  openRoom = (room: LiveRoomPartyListItem): Promise<void> => enterLiveRoom(room.entryPreview)
}
