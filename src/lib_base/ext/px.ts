/** A length for a style. The renderer takes a bare number as it is, which CSS then ignores. */
export const px = (length: number | string | undefined): string | undefined =>
  typeof length === 'number' ? `${length}px` : length
