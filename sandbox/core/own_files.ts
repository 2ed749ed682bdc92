/** Anything else would make every phone that shows it call a stranger's address. */
export const isOwnFile = (address: string): boolean => /^\/(uploads|media)\/[\w./-]+$/.test(address)

/**
 * The world knows the sandbox's own files by path alone, "/media/…" and "/uploads/…", because each phone reaches
 * them under an address of its own. What goes out gets the phone's address, what comes in loses it. Both take
 * JSON as text, so an address is found however deep it lies.
 */
export const withOrigin = (json: string, origin: string): string =>
  json.replace(/"\/(?=(?:media|uploads)\/)/g, () => `"${origin}/`)

export const withoutOrigin = (json: string, origin: string): string =>
  json.replace(/"(https?:\/\/[^/"\\]+)\/(?=(?:media|uploads)\/)/g, (found, from) =>
    from === origin ? '"/' : found,
  )
