/** A ratio of width to height that layouts can bear; 1 when there is none. */
export function normalizeAspectRatio(ratio: number, { min = 0.56, max = 2.4 } = {}): number {
  return Number.isFinite(ratio) && ratio > 0 ? Math.min(max, Math.max(min, ratio)) : 1
}
