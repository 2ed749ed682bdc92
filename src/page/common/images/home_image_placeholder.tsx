/*
 * Draws a gradient card with circles, an icon, two bars and an optional label, coloured by the
 * palette of its style. The box is measured once the card is in the page. When it can hold the
 * card, the card keeps its own size; otherwise the card is laid out on a fixed square, which an
 * SVG scales to the box.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import styles from './home_image_placeholder.module.css'
import { type HomeImagePlaceholderStyle, placeholderPalettes } from './home_image_placeholder_style'

export interface HomeImagePlaceholderProps {
  readonly style: HomeImagePlaceholderStyle
  readonly label?: string
  readonly dataKey?: string
}

/**
 * Must hold the tallest card: 34 for the icon, then 24, 23 and 24 more for a label make 105. A box
 * of 44 by 44 shows this square at 44/112, about 0.39 of its size.
 */
const smallSide = 112

/** Stands where a picture is missing, and fills its box. In a box too small for it, it is drawn whole and shrunk. */
export function HomeImagePlaceholder(props: HomeImagePlaceholderProps) {
  const box = useRef<HTMLDivElement>(null)
  // A first guess, which the layout effect corrects before the browser paints, so a small box
  // doesn't flash the large card.
  const [fits, setFits] = useState(true)
  // Style and label decide the height that is needed, so a change of either measures anew. Without
  // an element both sides count as 0, which chooses the scaled drawing.
  useLayoutEffect(() => {
    const { offsetWidth: width, offsetHeight: height } = box.current ?? { offsetWidth: 0, offsetHeight: 0 }
    setFits(width >= 72 && height >= fullHeight(props.style, !!props.label))
  }, [props.style, props.label])
  return (
    <div ref={box} data-key={props.dataKey} style={{ width: '100%', height: '100%' }}>
      {fits ? (
        <Full {...props} />
      ) : (
        <svg
          width="100%"
          height="100%"
          viewBox={`0 0 ${smallSide} ${smallSide}`}
          preserveAspectRatio="xMidYMid slice"
          aria-hidden="true"
        >
          <foreignObject width={smallSide} height={smallSide}>
            <Full {...props} />
          </foreignObject>
        </svg>
      )}
    </div>
  )
}

/**
 * Used for the drawing and in fullHeight, so that the measured height follows the icon.
 */
const iconSize = (style: HomeImagePlaceholderStyle) => (style === 'avatar' ? 20 : 34)

/** The least height that holds the padding, the icon, the bars and the label. */
const fullHeight = (style: HomeImagePlaceholderStyle, hasLabel: boolean) =>
  iconSize(style) + 24 + 23 + (hasLabel ? 24 : 0)

function Full({ style, label }: HomeImagePlaceholderProps) {
  const palette = placeholderPalettes[style]
  const [wide, narrow] = style === 'avatar' ? ['56%', '36%'] : ['62%', '42%']
  return (
    <div
      class={styles.placeholder}
      style={{ background: `linear-gradient(135deg, ${palette.from}, ${palette.to})` }}
    >
      <i class={`${styles.circle} ${styles.small}`} style={{ background: palette.smallCircle }} />
      <i class={`${styles.circle} ${styles.large}`} style={{ background: palette.largeCircle }} />
      <div class={styles.content}>
        {label && (
          <span class={styles.chip} style={{ color: palette.chipColor }}>
            {label}
          </span>
        )}
        <svg
          class={styles.icon}
          width={iconSize(style)}
          height={iconSize(style)}
          viewBox="0 0 24 24"
          style={{ color: palette.iconColor }}
          aria-hidden="true"
        >
          {palette.icon}
        </svg>
        <i class={styles.bar} style={{ width: wide, background: palette.bar1 }} />
        <i class={styles.bar} style={{ width: narrow, background: palette.bar2 }} />
      </div>
    </div>
  )
}
