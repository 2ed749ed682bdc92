/** One of the five stars of a review. */
export const ReviewStar = ({ isFilled, size }: { readonly isFilled: boolean; readonly size: number }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
    <path
      d="M12 2.9c.5 0 .9.3 1.1.7l2.3 4.9 5.3.7c1 .1 1.4 1.4.7 2.1l-3.9 3.7 1 5.3c.2 1-.9 1.8-1.8 1.3L12 19l-4.7 2.6c-.9.5-2-.3-1.8-1.3l1-5.3-3.9-3.7c-.7-.7-.3-2 .7-2.1l5.3-.7 2.3-4.9c.2-.4.6-.7 1.1-.7Z"
      fill={isFilled ? '#ffb938' : '#e1e7ee'}
    />
  </svg>
)
