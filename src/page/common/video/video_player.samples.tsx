/*
 * Offers two samples of the video player, one for playback and one for a video that is broken.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { openCommonVideoPlayer } from '../../../service/media/preview/open_common_video_player'
import { routes } from '../common_routes'

const open = (sourcePath: string) =>
  openCommonVideoPlayer({
    sourceType: 'network',
    sourcePath: new URL(sourcePath, location.href).href,
    title: '海边的烟花，和一个很长很长的标题',
    autoPlay: true,
    aspectRatio: 4,
  })

/**
 * The page is picked by its exact route name. If that name changes, `pages` becomes empty without
 * an error.
 */
export const samples: SampleGroup = {
  title: '视频',
  pages: routes.filter((route) => route.name === '/common/video-player'),
  samples: [
    { name: '播放视频', open: () => open('/sandbox/effects/assets/fireworks.mp4') },
    { name: '坏掉的视频', open: () => open('/sandbox/effects/assets/nothing.mp4') },
  ],
}
