/** The user asked the system for less movement. Effects then show one still picture for as long as they would play. */
export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches
