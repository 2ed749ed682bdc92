/*
 * Shows the placeholder of each style in three samples: large, large with a label, and as small as
 * an avatar.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import type { HomeImagePlaceholderStyle } from './home_image_placeholder_style'
import { HomeNetworkImage } from './home_network_image'

const styles: readonly HomeImagePlaceholderStyle[] = [
  'neutral',
  'poster',
  'companion',
  'post',
  'promo',
  'voice',
  'avatar',
]

/**
 * Squares under 72 are round, other boxes get corners of 10. A side of 110 holds even the tallest
 * card with a label, which needs 105, so the large samples show it at its own size, while 44 shows
 * it shrunk.
 */
const Row = ({ width, height, label }: { width: number; height: number; label?: string }) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
    {styles.map((style) => (
      <HomeNetworkImage
        key={style}
        url=""
        width={width}
        height={height}
        circular={width === height && width < 72}
        borderRadius={10}
        placeholderStyle={style}
        placeholderLabel={label}
        placeholderForBlank
      />
    ))}
  </div>
)

export const samples: SampleGroup = {
  title: '图片占位',
  samples: [
    { name: '整幅', view: () => <Row width={110} height={110} /> },
    { name: '带标签', view: () => <Row width={110} height={110} label="语音陪伴" /> },
    { name: '头像大小', view: () => <Row width={44} height={44} /> },
  ],
}
