/** What a file's name has after its last dot, in lower case; '' without one. ".jpg" is a name, no extension. */
export function extensionOf(path: string): string {
  const name = path.slice(path.lastIndexOf('/') + 1)
  const dot = name.lastIndexOf('.')
  return dot > 0
    ? name
        .slice(dot + 1)
        .trim()
        .toLowerCase()
    : ''
}
