/** A moment as the back end writes it for people: "2026-01-31T20:05:09", the clock of UTC+8, without a zone. */
export const localTime = (ms: number): string => new Date(ms + 8 * 3_600_000).toISOString().slice(0, 19)
