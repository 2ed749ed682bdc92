/**
 * Draws a gift box with a bow in the surrounding text colour, scaled to `size` and hidden from
 * screen readers.
 */
export const GiftSymbol = ({ size }: { readonly size: number }) => (
  <svg
    width={size}
    height={size}
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    stroke-width="1.6"
    stroke-linejoin="round"
    aria-hidden="true"
  >
    <path d="M4 11h16v8.5H4ZM3 7.5h18V11H3ZM12 7.5v12M12 7.5C9 7.5 7 6.4 7 4.8S10.6 3 12 7.5c1.4-4.5 5-4.3 5-2.7s-2 2.7-5 2.7Z" />
  </svg>
)
