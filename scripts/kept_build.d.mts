/**
 * Leaves out the implementation's fourth parameter, its own count of retries.
 */
export function keepBuild(
  folder: string,
  build: (folder: string) => Promise<unknown>,
  more?: readonly string[],
): Promise<string>
