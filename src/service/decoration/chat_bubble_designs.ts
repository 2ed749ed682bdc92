/*
 * Turns a chat bubble's picture addresses into a design ready to draw, and shares it through a
 * signal among messages with the same bubble. A call looks in the map first; on a miss it stores a
 * loading signal and starts the work. The background and the corner pictures are then opened side
 * by side and measured by their visible pixels. Only the background can make the whole design
 * fail.
 */
import { type ReadonlySignal, signal } from '@preact/signals'
import { ImageUtils } from '../../lib_base/image/image_utils'
import {
  type ChatBubbleCornerPosition,
  chatBubbleCorners,
  cornerShift,
  type NinePatch,
  ninePatchOf,
} from '../../model/decoration/chat_bubble_layout'
import type { ChatBubbleSnapshot } from '../../model/decoration/chat_bubble_snapshot'
import { cutOut, pixelsOf, visibleBounds } from '../../platform/image_edit/picture_pixels'
import { loadImage, sizeOf } from '../../platform/image_edit/picture_size'

interface ChatBubbleMaterial {
  readonly src: string
  /** None for a picture that can't stretch. */
  readonly ninePatch?: NinePatch
}

interface ChatBubbleCornerPicture {
  readonly corner: ChatBubbleCornerPosition
  readonly src: string
  readonly shift: ReturnType<typeof cornerShift>
}

/** A bubble with all its pictures at hand. */
export interface ChatBubbleDesign {
  readonly material: ChatBubbleMaterial
  readonly corners: readonly ChatBubbleCornerPicture[]
}

export type ChatBubbleDesignState = ChatBubbleDesign | 'loading' | 'failed'

/**
 * Keyed by what shapes the design. An entry leaves only when its load fails, so finished designs
 * and their open pictures stay.
 */
const designs = new Map<string, ReadonlySignal<ChatBubbleDesignState>>()

/**
 * One design for all messages in that bubble: its pictures are loaded and measured once. After a failure the next message
 * tries again.
 */
export function chatBubbleDesign(bubble: ChatBubbleSnapshot): ReadonlySignal<ChatBubbleDesignState> {
  const { materialImageUrl, ninePatchConfig, cornerAnimation } = bubble
  const key = JSON.stringify([materialImageUrl, ninePatchConfig, cornerAnimation])
  const known = designs.get(key)
  if (known) return known
  const state = signal<ChatBubbleDesignState>('loading')
  // Stored before the load starts, so that a second message asking meanwhile gets this same signal
  // and no second load.
  designs.set(key, state)
  load(bubble).then(
    (design) => {
      state.value = design
    },
    () => {
      state.value = 'failed'
      // Messages that hold this signal go on showing the failure; only a later call finds no entry
      // and loads under a new signal.
      designs.delete(key)
    },
  )
  return state
}

async function load({ materialImageUrl, ninePatchConfig, cornerAnimation }: ChatBubbleSnapshot) {
  const urls = cornerAnimation?.isUsable ? cornerAnimation.urls : []
  // Promise.all keeps the order, so the background is first whichever picture arrives first.
  // Corners are paired with their positions by index, which is why the missing ones are filtered
  // out only afterwards.
  const [material, ...corners] = await Promise.all([
    loadMaterial(materialImageUrl, ninePatchConfig),
    // A corner that can't be had is left out.
    ...urls.map((url, at) => loadCorner(url, chatBubbleCorners[at]!).catch(() => undefined)),
  ])
  return { material, corners: corners.filter((corner) => corner !== undefined) }
}

async function loadMaterial(
  url: string,
  config: ChatBubbleSnapshot['ninePatchConfig'],
): Promise<ChatBubbleMaterial> {
  const { picture, size, visible, release } = await openPicture(url)
  const ninePatch = ninePatchOf(visible, config)
  // A picture 100 wide whose visible part runs from 10 to 90 is not whole, as 80 differs from 100,
  // and gets its empty rim cut off if it can stretch.
  const isWhole = visible.right - visible.left === size.width && visible.bottom - visible.top === size.height
  if (isWhole || !ninePatch) return { src: picture.src, ninePatch }
  // The cut copy takes the opened picture's place, so that one is released whether the cut
  // succeeds or fails. The return above hands out the opened source itself and must not release
  // it.
  return { src: await cutOut(picture, visible).finally(release), ninePatch }
}

async function loadCorner(url: string, corner: ChatBubbleCornerPosition): Promise<ChatBubbleCornerPicture> {
  const { picture, size, visible } = await openPicture(url)
  // A corner is not cut: the shift worked out from its size and visible part makes up for the
  // empty rim.
  return { corner, src: picture.src, shift: cornerShift(size, visible, corner) }
}

/** The picture stays open: as many bubbles show it as there are messages. */
async function openPicture(url: string) {
  const source = ImageUtils.resolveImageProvider(url)
  if (!source) throw new Error(`no picture: ${url}`)
  const { src, release } = await ImageUtils.open(source)
  // On failure no caller receives `release`, so it has to be called here before the error goes on.
  const picture = await loadImage(src).catch((error) => {
    release()
    throw error
  })
  const size = sizeOf(picture)
  const pixels = pixelsOf(picture)
  const whole = { left: 0, top: 0, right: size.width, bottom: size.height }
  // Where the pixels can't be had or show no bounds, the whole picture counts as visible.
  return { picture, size, visible: (pixels && visibleBounds(pixels)) ?? whole, release }
}
