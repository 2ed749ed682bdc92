import type { ComponentChild } from 'preact'
import { px } from '../../ext/px'
import { assetUrl } from '../../util/asset_url'

export interface LoadImageProps {
  /** A web address, an asset path ("assets/home/a.webp") or a bare name of assets/images. */
  readonly url: string
  /** Numbers are pixels. */
  readonly width?: number | string
  readonly height?: number | string
  readonly fit?: 'cover' | 'contain' | 'fill' | 'none' | 'scale-down'
  readonly alignment?: string
  readonly circle?: boolean
  readonly borderRadius?: number | string
  readonly errorBuilder?: (error: unknown) => ComponentChild
  readonly onLoaded?: () => void
  readonly fadeInMs?: number
  readonly useOldImageOnUrlChange?: boolean
  readonly class?: string
  readonly dataKey?: string
}

export function LoadImage(props: LoadImageProps) {
  if (props.url === '') return null
  return (
    <img
      alt=""
      class={props.class}
      src={/^https?:\/\//.test(props.url) ? props.url : assetUrl(props.url)}
      data-key={props.dataKey}
      onLoad={props.onLoaded}
      style={{
        width: px(props.width),
        height: px(props.height),
        objectFit: props.fit,
        objectPosition: props.alignment,
        borderRadius: props.circle ? '50%' : px(props.borderRadius),
      }}
    />
  )
}
