/** Stands for a skill without a picture. */
export const GamePadIcon = ({ size }: { readonly size: number }) => (
  <svg viewBox="0 0 24 24" width={size} height={size} fill="currentColor" aria-hidden="true">
    <path d="M7.6 6.3h8.8c3 0 4.5 2.5 5 6.3.5 3.5-.3 5.7-2.3 5.7-1.6 0-2.3-2.5-3.9-2.5H8.8c-1.6 0-2.3 2.5-3.9 2.5-2 0-2.8-2.2-2.3-5.7.5-3.8 2-6.3 5-6.3z" />
  </svg>
)
