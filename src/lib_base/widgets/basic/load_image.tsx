import type { ComponentChild } from 'preact'

export interface LoadImageProps {
  /** A web address, an asset path or a bare asset name. */
  readonly url: string
  readonly width?: number | string
  readonly height?: number | string
  readonly fit?: 'cover' | 'contain' | 'fill' | 'none' | 'scale-down'
  readonly alignment?: string
  readonly circle?: boolean
  readonly borderRadius?: number | string
  readonly errorBuilder?: () => ComponentChild
  readonly onLoaded?: () => void
  readonly fadeInMs?: number
  readonly useOldImageOnUrlChange?: boolean
  readonly dataKey?: string
}

export function LoadImage({
  url,
  width,
  height,
  fit,
  circle,
  borderRadius,
  onLoaded,
  dataKey,
}: LoadImageProps) {
  if (url === '') return null
  return (
    <img
      alt=""
      src={url}
      data-key={dataKey}
      onLoad={onLoaded}
      style={{ width, height, objectFit: fit, borderRadius: circle ? '50%' : borderRadius }}
    />
  )
}
