/** More levels than anybody means. `JSON.stringify` runs out of stack on thousands, and the world with it. */
const DEPTH = 50

/** What somebody sent. Throws for what is no JSON, and for what couldn't be kept or copied safely. */
export function parseJson(text: string): unknown {
  const value: unknown = JSON.parse(text)
  if (!isSound(value, DEPTH)) throw new SyntaxError('JSON that nobody means')
  return value
}

/** A copy of an own "__proto__" would change what its object is. */
const isSound = (value: unknown, levels: number): boolean =>
  typeof value !== 'object' ||
  value === null ||
  (levels > 0 &&
    !Object.hasOwn(value, '__proto__') &&
    Object.values(value).every((part) => isSound(part, levels - 1)))
