import { px } from '../../../lib_base/ext/px'
import { LoadImage, type LoadImageProps } from '../../../lib_base/widgets/basic/load_image'
import { HomeImagePlaceholder } from './home_image_placeholder'
import type { HomeImagePlaceholderStyle } from './home_image_placeholder_style'

export interface HomeNetworkImageProps
  extends Pick<
    LoadImageProps,
    'width' | 'height' | 'fit' | 'alignment' | 'borderRadius' | 'fadeInMs' | 'class'
  > {
  readonly url: string
  readonly circular?: boolean
  /** Announces the picture to assistive technology. */
  readonly semanticLabel?: string
  readonly errorKeySuffix?: string
  readonly placeholderStyle: HomeImagePlaceholderStyle
  readonly placeholderLabel?: string
  /** Draws the placeholder for a blank address; without it the box stays empty. */
  readonly placeholderForBlank?: boolean
  readonly dataKey?: string
}

/** A picture of the back end. Where it is missing or fails, a placeholder fitting its kind stands in its box. */
export function HomeNetworkImage(props: HomeNetworkImageProps) {
  const { url, width, height, circular, borderRadius, semanticLabel, errorKeySuffix } = props
  const placeholder = () => (
    <HomeImagePlaceholder
      style={props.placeholderStyle}
      label={props.placeholderLabel}
      dataKey={errorKeySuffix === undefined ? undefined : `home_network_image_error_${errorKeySuffix}`}
    />
  )
  return (
    <div
      class={props.class}
      data-key={props.dataKey}
      role={semanticLabel ? 'img' : undefined}
      aria-label={semanticLabel}
      style={{
        flex: 'none',
        width: px(width),
        height: px(height),
        overflow: 'hidden',
        borderRadius: circular ? '50%' : px(borderRadius),
      }}
    >
      {props.placeholderForBlank && url.trim() === '' ? (
        placeholder()
      ) : (
        <LoadImage
          url={url}
          // Sizes in pixels spare a layout when the picture comes.
          width={typeof width === 'number' ? width : '100%'}
          height={typeof height === 'number' ? height : '100%'}
          fit={props.fit ?? 'cover'}
          alignment={props.alignment}
          fadeInMs={props.fadeInMs}
          errorBuilder={placeholder}
        />
      )}
    </div>
  )
}
