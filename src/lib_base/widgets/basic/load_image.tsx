import type { ComponentChild, RefObject } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { px } from '../../ext/px'
import { ImageUtils, isHttp } from '../../image/image_utils'
import { assetUrl } from '../../util/asset_url'
import type { ImageSource } from '../../util/image_source'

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
  /** Drawn in the picture's place when there is none. */
  readonly errorBuilder?: (error: unknown) => ComponentChild
  readonly onLoaded?: (image: HTMLImageElement) => void
  readonly fadeInMs?: number
  /** Keeps the picture of the address before until the new one is there. */
  readonly useOldImageOnUrlChange?: boolean
  readonly class?: string
  readonly dataKey?: string
}

/** A picture of the network or of the app's own. Its place is kept from the start. */
export function LoadImage(props: LoadImageProps) {
  if (props.url === '') return null
  if (isHttp(props.url)) return <SourceImage {...props} source={{ kind: 'network', url: props.url }} />
  return <LoadAssetImage {...props} />
}

/** One of the app's own pictures. */
export const LoadAssetImage = ({ url, ...props }: LoadImageProps) => (
  <Picture {...props} src={assetUrl(url)} />
)

interface SourceImageProps extends Omit<LoadImageProps, 'url'> {
  readonly source: ImageSource
}

/** A picture from wherever `ImageUtils.resolveImageProvider` found it. */
export function SourceImage({ source, ...props }: SourceImageProps) {
  const [src, setSrc] = useState<string>()
  const [fault, setFault] = useState<unknown>()
  const askedAt = useRef(0)
  const key = Object.values(source).join()
  useLayoutEffect(() => {
    let isCurrent = true
    askedAt.current = performance.now()
    if (!props.useOldImageOnUrlChange) setSrc(undefined)
    setFault(undefined)
    const opened = ImageUtils.open(source)
    opened.then(
      (image) => isCurrent && setSrc(image.src),
      (error) => isCurrent && setFault(error),
    )
    return () => {
      isCurrent = false
      opened.then(
        (image) => image.release(),
        () => {},
      )
    }
  }, [key])
  return <Picture {...props} src={src} fault={fault} askedAt={askedAt} />
}

/** Who waited less than this saw nothing missing, so there is nothing to fade in. */
const unseenMs = 60

interface PictureProps extends Omit<LoadImageProps, 'url'> {
  readonly src: string | undefined
  readonly fault?: unknown
  /** When the picture was asked for. One of the app's own just appears. */
  readonly askedAt?: RefObject<number>
}

function Picture({ src, fault, askedAt, fadeInMs = 500, ...props }: PictureProps) {
  const [broken, setBroken] = useState<{ src: string | undefined; error: unknown }>()
  const [loaded, setLoaded] = useState<string>()
  // A place without a picture would show a frame, and one that is already seen can't fade in.
  const isReady = !askedAt || (props.useOldImageOnUrlChange ? loaded : loaded === src)
  const error = fault ?? (broken && broken.src === src ? broken.error : undefined)
  const box = {
    width: px(props.width),
    height: px(props.height),
    borderRadius: props.circle ? '50%' : px(props.borderRadius),
  }
  if (error !== undefined) {
    return (
      <div class={props.class} data-key={props.dataKey} style={{ ...box, overflow: 'hidden' }}>
        {props.errorBuilder?.(error)}
      </div>
    )
  }
  return (
    <img
      alt=""
      class={props.class}
      src={src}
      draggable={false}
      data-key={props.dataKey}
      onLoad={({ currentTarget }) => {
        if (fadeInMs > 0 && askedAt && performance.now() - askedAt.current > unseenMs) {
          currentTarget.animate([{ opacity: 0 }, {}], { duration: fadeInMs, easing: 'ease-out' })
        }
        setLoaded(src)
        props.onLoaded?.(currentTarget)
      }}
      // Taking the address away counts as an error too.
      onError={(event) => src && setBroken({ src, error: event })}
      style={{
        ...box,
        objectFit: props.fit,
        objectPosition: props.alignment,
        visibility: src && isReady ? undefined : 'hidden',
      }}
    />
  )
}
