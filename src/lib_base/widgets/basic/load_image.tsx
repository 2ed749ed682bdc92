import type { ComponentChild, RefObject } from 'preact'
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { NetworkImage } from '../../../platform/image_cache/image_cache'
import { isScrolling } from '../../../platform/motion/scrolling'
import { PlatformError } from '../../../platform/platform_error'
import { px } from '../../ext/px'
import { ImageUtils, isHttp } from '../../image/image_utils'
import { assetUrl } from '../../util/asset_url'
import type { ImageSource } from '../../util/image_source'
import { tryAgain } from './try_again'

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
  <Picture {...props} name={url} src={assetUrl(url)} />
)

interface SourceImageProps extends Omit<LoadImageProps, 'url'> {
  readonly source: ImageSource
}

/** A picture from wherever `ImageUtils.resolveImageProvider` found it. */
export function SourceImage({ source, ...props }: SourceImageProps) {
  const element = useRef<HTMLImageElement | null>(null)
  const shown = useRef<NetworkImage | undefined>(undefined)
  const askedAt = useRef(0)
  const [fault, setFault] = useState<Fault>()
  const name = Object.values(source).join()
  useLayoutEffect(() => {
    let isCurrent = true
    askedAt.current = performance.now()
    const opened = ImageUtils.open(source)
    opened.then(
      (image) => {
        const view = element.current
        if (!isCurrent || !view) return
        shown.current = image
        // On a slow line pictures in sight come first. In a list the browser can't tell them from others.
        if (image.keep && isBelow(view)) view.fetchPriority = 'low'
        // Set directly, as drawing the view again for each picture would cost a list its frames.
        view.src = image.src
        // A picture that another view shows, too, is there in the same frame, and has nothing to fade in.
        if (view.complete && view.naturalWidth * view.naturalHeight < slowPixels) {
          view.style.visibility = ''
          askedAt.current = Number.POSITIVE_INFINITY
        }
      },
      (error) => isCurrent && setFault({ name, error }),
    )
    return () => {
      isCurrent = false
      opened.then(
        (image) => image.release(),
        () => {},
      )
    }
  }, [name])
  return (
    <Picture
      {...props}
      key={props.useOldImageOnUrlChange ? undefined : name}
      name={name}
      fault={fault}
      element={element}
      askedAt={askedAt}
      isOthers={source.kind === 'network' || source.kind === 'memory'}
      onLoaded={(image) => {
        shown.current?.keep?.()
        props.onLoaded?.(image)
      }}
    />
  )
}

/** Whether one has to scroll to see the picture. The page around it may still be on its way in. */
function isBelow(view: HTMLElement): boolean {
  const page = view.closest('[data-moves]')?.getBoundingClientRect()
  return view.getBoundingClientRect().top - (page?.top ?? 0) > innerHeight
}

/** Why the picture of that name isn't there. */
interface Fault {
  readonly name: string
  readonly error: unknown
}

/** The most pixels of other people's pictures: a small file may take gigabytes to draw. */
const mostPixels = 50_000_000
/** A picture with more pixels takes longer than a frame to draw, and a GIF is drawn many times a second. */
const slowPixels = 4_000_000

/** Who waited less than this saw nothing missing, so there is nothing to fade in. */
const unseenMs = 60

interface PictureProps extends Omit<LoadImageProps, 'url'> {
  readonly name: string
  readonly src?: string
  readonly fault?: Fault
  readonly element?: RefObject<HTMLImageElement | null>
  /** When the picture was asked for. Left out for the app's own pictures, which just appear. */
  readonly askedAt?: RefObject<number>
  /** The picture comes from other people, so it may be too large to draw. */
  readonly isOthers?: boolean
}

function Picture({ name, src, fault, element, askedAt, isOthers, fadeInMs = 500, ...props }: PictureProps) {
  const [broken, setBroken] = useState<Fault & { readonly src: string }>()
  const [late, setLate] = useState<{ readonly name: string; readonly src: string }>()
  // Without a connection every picture fails, and is tried again. One that is too large isn't.
  useEffect(() => {
    if (!broken || broken.error instanceof PlatformError) return
    return tryAgain(() => {
      const again = new Image()
      again.onload = () => {
        setLate(broken)
        setBroken(undefined)
      }
      again.src = broken.src
    })
  }, [broken])
  // A list that moves needs its frames for other things than fading.
  const [fades] = useState(() => askedAt !== undefined && fadeInMs > 0 && !isScrolling())
  const box = {
    width: px(props.width),
    height: px(props.height),
    borderRadius: props.circle ? '50%' : px(props.borderRadius),
  }
  const why = [fault, broken].find((each) => each?.name === name)
  if (why) {
    return (
      <div class={props.class} data-key={props.dataKey} style={{ ...box, overflow: 'hidden' }}>
        {props.errorBuilder?.(why.error)}
      </div>
    )
  }
  return (
    <img
      ref={element}
      alt=""
      class={props.class}
      src={src ?? (late?.name === name ? late.src : undefined)}
      draggable={false}
      data-key={props.dataKey}
      onLoad={({ currentTarget: image }) => {
        const pixels = image.naturalWidth * image.naturalHeight
        if (isOthers && pixels > (/\.gif$/i.test(name) ? slowPixels : mostPixels)) {
          setBroken({ name, error: new PlatformError('pictureTooLarge'), src: image.src })
          return
        }
        // The browser prepares a large picture beside the page, which goes on meanwhile.
        if (pixels > slowPixels) image.decoding = 'async'
        image.style.visibility = ''
        if (fades && performance.now() - (askedAt?.current ?? 0) > unseenMs) {
          image.animate([{ opacity: 0 }, {}], { duration: fadeInMs, easing: 'ease-out' })
        }
        props.onLoaded?.(image)
      }}
      onError={(event) => setBroken({ name, error: event, src: event.currentTarget.src })}
      style={{
        ...box,
        objectFit: props.fit,
        objectPosition: props.alignment,
        // Hidden until loaded: it is to fade in, or may turn out too large.
        visibility: fades || isOthers ? 'hidden' : undefined,
      }}
    />
  )
}
