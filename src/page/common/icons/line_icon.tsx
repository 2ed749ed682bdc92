interface LineIconProps {
  /** Drawn on 24 by 24 points. */
  readonly path: string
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
