/*
 * Holds the colours and the icon of each kind of placeholder. The style type is the key of the
 * palette table, so a style added to the type doesn't compile until it has a palette. The icons
 * are bare SVG shapes on a grid of 24 by 24; whoever draws them supplies the svg element around
 * them, and with it the size and the colour.
 */
import type { ComponentChild } from 'preact'

/** What a picture stands for; it decides the look of the placeholder. */
export type HomeImagePlaceholderStyle =
  'neutral' | 'poster' | 'companion' | 'post' | 'promo' | 'voice' | 'avatar'

export interface PlaceholderPalette {
  /**
   * The gradient runs at 135 degrees, with this colour at the top left and the next one at the
   * bottom right.
   */
  readonly from: string
  readonly to: string
  /**
   * Lies half transparent over the gradient. In #6d8cff4d the last two digits are the alpha: 4d is
   * 77 of 255, about 30%.
   */
  readonly smallCircle: string
  readonly largeCircle: string
  readonly icon: ComponentChild
  readonly iconColor: string
  /**
   * The colour of the label's text, not of the chip behind it.
   */
  readonly chipColor: string
  /**
   * The wider bar: 62% against 42% for bar2, or 56% against 36% in the avatar style.
   */
  readonly bar1: string
  readonly bar2: string
}

const picture = (
  <>
    <rect x="3" y="4.5" width="18" height="15" rx="3" />
    <circle cx="8.5" cy="10" r="1.6" />
    <path d="m4 17.5 5-4.5 3.5 3 3.5-4 5 5" />
  </>
)
const controller = (
  <>
    <path d="M7.5 7h9a5 5 0 0 1 4.9 4l.6 3.6a2.6 2.6 0 0 1-4.6 2L15.5 14h-7l-1.9 2.6a2.6 2.6 0 0 1-4.6-2L2.6 11a5 5 0 0 1 4.9-4Z" />
    <path d="M8 9.5v3M6.5 11h3M15.5 10.2h.01M17.5 12h.01" />
  </>
)
const face = (
  <>
    <circle cx="12" cy="12" r="9" />
    <path d="M8.5 14.5c.9 1.2 2.1 1.8 3.5 1.8s2.6-.6 3.5-1.8M9 9.8h.01M15 9.8h.01" />
  </>
)
const camera = (
  <>
    <path d="M8.5 6.5 9.7 4.5h4.6l1.2 2H18a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3v-7a3 3 0 0 1 3-3Z" />
    <circle cx="12" cy="13" r="3.6" />
  </>
)
const sparkles = (
  <>
    <path d="M10.5 4.5 12.3 9.7 17.5 11.5 12.3 13.3 10.5 18.5 8.7 13.3 3.5 11.5 8.7 9.7Z" />
    <path d="M18.5 3.5v4M16.5 5.5h4M18.5 16.5v4M16.5 18.5h4" />
  </>
)
/**
 * Five strokes, 3, 9, 15, 9 and 3 long, each centred on y 12, so a new length must move both ends
 * of its stroke.
 */
const waveform = <path d="M3.5 10.5v3M7.8 7.5v9M12 4.5v15M16.2 7.5v9M20.5 10.5v3" />
const person = (
  <>
    <circle cx="12" cy="8" r="4" />
    <path d="M4.5 20c.8-3.7 3.7-6 7.5-6s6.7 2.3 7.5 6" />
  </>
)

/** Colours as CSS writes them, alpha last. */
export const placeholderPalettes: Readonly<Record<HomeImagePlaceholderStyle, PlaceholderPalette>> = {
  neutral: {
    from: '#f3f5f8',
    to: '#e7ecf3',
    smallCircle: '#ffffff33',
    largeCircle: '#00000022',
    icon: picture,
    iconColor: '#98a3b3',
    chipColor: '#738095',
    bar1: '#ffffff96',
    bar2: '#ffffff66',
  },
  poster: {
    from: '#e9f1ff',
    to: '#dce7ff',
    smallCircle: '#6d8cff4d',
    largeCircle: '#66d0ff33',
    icon: controller,
    iconColor: '#5577d9',
    chipColor: '#3553ae',
    bar1: '#ffffffa3',
    bar2: '#ffffff66',
  },
  companion: {
    from: '#e8fff1',
    to: '#ddf7ff',
    smallCircle: '#3bda8a4d',
    largeCircle: '#1fb6ff33',
    icon: face,
    iconColor: '#2aae77',
    chipColor: '#178c5d',
    bar1: '#ffffffa3',
    bar2: '#ffffff66',
  },
  post: {
    from: '#fff1e3',
    to: '#ffe8f1',
    smallCircle: '#ffad8a4d',
    largeCircle: '#ff8fc833',
    icon: camera,
    iconColor: '#e47a6a',
    chipColor: '#cd665b',
    bar1: '#ffffffa3',
    bar2: '#ffffff66',
  },
  promo: {
    from: '#ffeef6',
    to: '#edebff',
    smallCircle: '#ff9cc74d',
    largeCircle: '#4d72ff33',
    icon: sparkles,
    iconColor: '#9a64ff',
    chipColor: '#8b4be0',
    bar1: '#ffffffa3',
    bar2: '#ffffff66',
  },
  voice: {
    from: '#f2eeff',
    to: '#e5f6ff',
    smallCircle: '#9b8cff4d',
    largeCircle: '#44d6ff33',
    icon: waveform,
    iconColor: '#6f67e6',
    chipColor: '#5a52d7',
    bar1: '#ffffffa3',
    bar2: '#ffffff66',
  },
  avatar: {
    from: '#f0f5fa',
    to: '#dce5f0',
    smallCircle: '#ffffff33',
    largeCircle: '#00000022',
    icon: person,
    iconColor: '#8a9aaf',
    chipColor: '#6e7d93',
    bar1: '#ffffff7a',
    bar2: '#ffffff54',
  },
}
