/**
 * Draws an icon from a single path string, stroked and not filled, beside a set of paths to pass
 * to it. The paths share one grid of 24 by 24, so they can be swapped without touching the
 * component. The drawing is hidden from assistive technology, so a button that shows nothing else
 * needs a label of its own.
 */
interface LineIconProps {
  /** Drawn on 24 by 24 points. */
  readonly path: string
  /**
   * Scales the line as well: its width of 1.7 points is 1.7 pixels at size 24 and 3.4 at size 48.
   */
  readonly size: number
  readonly dataKey?: string
}

/** A drawing of lines, in the colour of the text around it. */
export const LineIcon = ({ path, size, dataKey }: LineIconProps) => (
  <svg
    width={size}
    height={size}
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    stroke-width="1.7"
    stroke-linecap="round"
    stroke-linejoin="round"
    data-key={dataKey}
    aria-hidden="true"
  >
    <path d={path} />
  </svg>
)

/** For a gift without a picture of its own. */
export const giftPath =
  'M4 11h16v8.5H4ZM3 7.5h18V11H3ZM12 7.5v12M12 7.5C9 7.5 7 6.4 7 4.8S10.6 3 12 7.5c1.4-4.5 5-4.3 5-2.7s-2 2.7-5 2.7Z'

/**
 * The ridge starts at x 4 and ends at x 20, on the sides of the frame, so a change of the frame's
 * width must move both ends.
 */
export const picturePath =
  'M6 4.5h12a2 2 0 0 1 2 2v11a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2v-11a2 2 0 0 1 2-2zM4 16l4.5-4 4 4 2.5-2 5 3.5'
export const gamePadPath =
  'M7.6 6.3h8.8c3 0 4.5 2.5 5 6.3.5 3.5-.3 5.7-2.3 5.7-1.6 0-2.3-2.5-3.9-2.5H8.8c-1.6 0-2.3 2.5-3.9 2.5-2 0-2.8-2.2-2.3-5.7.5-3.8 2-6.3 5-6.3zM8.5 9.3v3.6M6.7 11.1h3.6M15 12.3h.01M17.3 10h.01'
export const checkPath = 'm5 12.5 4.5 4.5L19 7.5'
export const documentPath = 'M6 3h8l5 5v13H6zM9 12.5h7M9 16.5h5'
export const binPath = 'M4.5 7h15M9.5 7V4.5h5V7M6.5 7l.8 12.5h9.4L17.5 7M10.3 10.5v5.5M13.7 10.5v5.5'
/**
 * The lens is two half arcs of radius 3.5, as a single arc can't end where it starts.
 */
export const cameraPath =
  'M4.5 7H8l1.5-2.5h5L16 7h3.5A1.5 1.5 0 0 1 21 8.5v10a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 18.5v-10A1.5 1.5 0 0 1 4.5 7zM12 10a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7z'
export const pencilPath = 'm4.5 19.5 1-4.5L16 4.5a2.4 2.4 0 0 1 3.5 3.5L9 18.5z'
export const forwardPath = 'm9.5 6 6 6-6 6'
export const chevronPath = 'm9 5 7 7-7 7'
export const closePath = 'M6 6l12 12M18 6 6 18'
export const phonePath =
  'M6.3 3.5h1.9c.7 0 1.3.5 1.5 1.2l.6 2.6c.1.6-.1 1.2-.6 1.5L8.2 9.9a12 12 0 0 0 5.9 5.9l1.1-1.5c.3-.5.9-.7 1.5-.6l2.6.6c.7.2 1.2.8 1.2 1.5v1.9a2.8 2.8 0 0 1-2.9 2.8C10.2 20.1 3.9 13.8 3.5 6.4a2.8 2.8 0 0 1 2.8-2.9z'
export const videoPath =
  'M5.5 6h8A2.5 2.5 0 0 1 16 8.5v7a2.5 2.5 0 0 1-2.5 2.5h-8A2.5 2.5 0 0 1 3 15.5v-7A2.5 2.5 0 0 1 5.5 6zM16 10.8l5-3v8.4l-5-3'
export const microphonePath =
  'M12 3a3.5 3.5 0 0 0-3.5 3.5v4.5a3.5 3.5 0 0 0 7 0V6.5A3.5 3.5 0 0 0 12 3zM5 11a7 7 0 0 0 14 0M12 18v3M9 21h6'
export const microphoneOffPath =
  'M15.5 10.5v-4a3.5 3.5 0 0 0-6.7-1.4M8.5 8.5V11a3.5 3.5 0 0 0 5.3 3M5 11a7 7 0 0 0 11 5.7M19 11a7 7 0 0 1-.6 2.8M12 18v3M9 21h6M4 3l16.5 17'
export const speakerPath =
  'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM15.5 9a4.2 4.2 0 0 1 0 6M18 6.3a8 8 0 0 1 0 11.4'
/**
 * The speaker of speakerPath, with a cross in place of the waves.
 */
export const speakerOffPath = 'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5zM16 9.5l5 5M21 9.5l-5 5'
