/*
 * Shows the same avatar in six scenes side by side, once with a frame and once without, so that
 * the two rows can be compared scene by scene.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { type AdaptiveAvatarScene, AdaptiveDecoratedAvatar } from './adaptive_decorated_avatar'

const frame = 'assets/home/categories/more.svg'

/**
 * Each scene with a size to draw it at. The 40 of chatBubbleFullFrame matters: above 48 its
 * enlarged, spilling frame would not show.
 */
const scenes: readonly (readonly [AdaptiveAvatarScene, number])[] = [
  ['profileHero', 70],
  ['listLarge', 60],
  ['heroCompact', 50],
  ['chatBubbleFullFrame', 40],
  ['bubble', 36],
  ['micro', 20],
]

const Row = ({ frameUrl }: { frameUrl: string }) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', gap: '12px', alignItems: 'center' }}>
    {scenes.map(([scene, size]) => (
      <AdaptiveDecoratedAvatar key={scene} scene={scene} size={size} name="月亮" avatarFrameUrl={frameUrl} />
    ))}
  </div>
)

export const samples: SampleGroup = {
  title: '头像',
  samples: [
    { name: '有头像框', view: () => <Row frameUrl={frame} /> },
    { name: '没有头像框', view: () => <Row frameUrl="" /> },
  ],
}
