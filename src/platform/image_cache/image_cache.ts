/** A network picture for an `<img>`. Release it when the view is gone. */
export interface NetworkImage {
  readonly src: string
  release(): void
}

/**
 * The picture at a web address, from the device when it was shown before. It never fails: when there is no picture,
 * loading `src` gives the view its error event.
 */
export async function loadNetworkImage(url: string): Promise<NetworkImage> {
  return { src: url, release() {} }
}
