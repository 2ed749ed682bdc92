import type { ComponentChild, CSSProperties } from 'preact'
import { px } from '../../../lib_base/ext/px'
import css from './common_text_indicator.module.css'

export interface CommonTextIndicatorProps {
  readonly text: string
  readonly textKey?: string
  readonly indicatorKey?: string
  readonly textStyle?: CSSProperties
  readonly gap: number
  readonly indicatorWidth: number
  readonly indicatorHeight: number
  /** Any CSS background: the brand's green when left out. */
  readonly indicatorBackground?: string
  readonly selected: boolean
  /** Keeps the bar's place and lets it grow when the text becomes the selected one. */
  readonly animated?: boolean
  readonly alignment?: 'start' | 'center' | 'end'
}

/** A text with a bar under it, as tabs have. */
export function CommonTextIndicator(props: CommonTextIndicatorProps) {
  const { selected, animated = false, alignment = 'center' } = props
  return (
    <span class={css.column} style={{ alignItems: alignment, gap: px(props.gap) }}>
      <span data-key={props.textKey} style={props.textStyle}>
        {props.text}
      </span>
      {(selected || animated) && (
        <i
          class={css.bar}
          data-key={props.indicatorKey}
          data-animated={animated || undefined}
          style={{
            width: px(props.indicatorWidth),
            height: px(props.indicatorHeight),
            background: props.indicatorBackground,
            transform: selected ? undefined : 'scaleX(0)',
          }}
        />
      )}
    </span>
  )
}

interface PrimaryTabTitleProps {
  readonly text: string
  readonly textKey?: string
  readonly indicatorKey?: string
}

const CommonPrimaryTabTitle = (props: PrimaryTabTitleProps) => (
  <CommonTextIndicator
    {...props}
    textStyle={{ color: '#17181a', fontSize: '22px', fontWeight: 700, lineHeight: 1.5 }}
    gap={3}
    indicatorWidth={15}
    indicatorHeight={3}
    selected
    alignment="start"
  />
)

/** The large title at the top of the home and "mine" tabs. */
export const CommonPrimaryTabHeader = ({
  trailing,
  ...title
}: PrimaryTabTitleProps & { trailing?: ComponentChild }) => (
  <header class={css.header}>
    <h1 class={css.title}>
      <CommonPrimaryTabTitle {...title} />
    </h1>
    {trailing}
  </header>
)
