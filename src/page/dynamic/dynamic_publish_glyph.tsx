interface DynamicPublishGlyphProps {
  readonly size?: number
  readonly dataKey?: string
}

/** The paper plane on buttons that publish something. */
export const DynamicPublishGlyph = ({ size = 10, dataKey }: DynamicPublishGlyphProps) => (
  <svg
    data-key={dataKey}
    width={size}
    height={size}
    viewBox="0 0 20 20"
    fill="currentColor"
    aria-hidden="true"
  >
    <path d="M18.8 1.2 1.6 7.6c-.8.3-.8 1.4 0 1.7l6 2.5 5.6-5-5 5.6 2.4 6c.3.8 1.5.8 1.8 0z" />
  </svg>
)
