/** The day of a time as the back end writes it. */
export function formatCouponDate(time: string): string {
  return time.trim().replace('T', ' ').slice(0, 10) || '--'
}
