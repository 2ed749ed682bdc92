/**
 * The one reader of the back end's JSON. Integers that a double can't hold exactly stay as text, so that a long
 * id survives. Throws a SyntaxError like JSON.parse.
 */
export function parseJson(text: string): unknown {
  return JSON.parse(quoteUnsafeIntegers(text))
}

function quoteUnsafeIntegers(text: string): string {
  // Strings are matched first and kept, so only bare numbers are looked at.
  return text.replace(/"(?:[^"\\]|\\.)*"|(?<![\d.])-?\d{16,}(?![\d.eE])/g, (token) =>
    token[0] === '"' || Number.isSafeInteger(Number(token)) ? token : `"${token}"`,
  )
}
