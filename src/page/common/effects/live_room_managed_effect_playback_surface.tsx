/*
 * Chooses a player by the channel in the manager's state and passes the player's reports back to
 * the manager under the item's id. Nothing is drawn while the manager has no state. The id is also
 * the key, so a new item gets a new player instead of the old one with other inputs.
 */
import type { LiveRoomEffectPlaybackManager } from '../../../logic/common/effects/live_room_effect_playback_manager'
import { AppVideoView } from './app_video_view'
import { EffectResourcePlayer } from './effect_resource_player'
import { SvgaEffectPlayer } from './svga_effect_player'
import { VapTexturePlayer } from './vap_texture_player'

/** Draws what a manager plays, with the player of its kind. */
export function LiveRoomManagedEffectPlaybackSurface({
  manager,
}: {
  manager: LiveRoomEffectPlaybackManager
}) {
  const { prepareTimeoutMs } = manager
  if (!manager.state) return null
  const { channel, itemId, resource, session } = manager.state
  // Serves for errors as well as for a normal finish, so an effect that can't be played still
  // completes its item.
  const end = () => manager.complete(itemId)
  const player = {
    resource,
    playbackId: itemId,
    muted: !resource.soundEnabled,
    loop: false,
    onReady: () => manager.handleReady(itemId),
    onFirstFrame: () => manager.handleFirstFrame(itemId),
    onCompleted: end,
    onError: end,
  }
  switch (channel) {
    // The view needs a session, so nothing is mounted as long as the state has none.
    case 'video':
      return session ? <AppVideoView key={itemId} session={session} /> : null
    case 'vapVideo':
      return (
        <VapTexturePlayer
          key={itemId}
          {...player}
          playing
          dataKey={`live_room_effect_vap_player_${itemId}`}
        />
      )
    case 'svga':
      return (
        <SvgaEffectPlayer
          key={itemId}
          {...player}
          prepareTimeoutMs={prepareTimeoutMs}
          dataKey={`live_room_effect_svga_player_${itemId}`}
        />
      )
    case 'image':
    case 'fallback':
      return <EffectResourcePlayer key={itemId} resource={resource} options={{ prepareTimeoutMs }} muted />
  }
}
