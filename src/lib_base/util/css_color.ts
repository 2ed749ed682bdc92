/**
 * Back ends write a colour's digits with its opacity first: "80FF0000". This gives it as styles have it; undefined when
 * it isn't six or eight digits.
 */
export function cssColor(digits: string): string | undefined {
  const [, alpha = '', color] = /^([\da-f]{2})?([\da-f]{6})$/i.exec(digits) ?? []
  return color && `#${color}${alpha}`
}
