/**
 * Types for filling a folder aside, then moving it into place.
 */
export function folderBeside(folder: string): string
export function moveFolder(fresh: string, folder: string): void
