/** Stands before how much goes on somewhere. */
export const FlameIcon = ({ size }: { readonly size: number }) => (
  <svg width={size} height={size} viewBox="0 0 14 14" fill="#ff1843" aria-hidden="true">
    <path d="M7.6.8c.4 2-.5 3-1.5 4.1C5 6.1 3 7.4 3 9.6A3.9 3.9 0 0 0 7 13.4a3.9 3.9 0 0 0 4-3.9c0-1.6-.7-2.7-1.4-3.6-.1.9-.5 1.5-1.1 1.9.3-2.5-.1-5.3-.9-7z" />
  </svg>
)
