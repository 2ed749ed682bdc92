const root = import.meta.env.VITE_ASSETS ?? '/src/assets'

export const getImgPath = (name: string): string => `assets/images/${name}.webp`

/**
 * The address of one of the app's own files in src/assets, by its path ("assets/home/a.webp") or, for a picture
 * of assets/images, by its bare name. Nothing is loaded before it is shown.
 */
export function assetUrl(pathOrName: string): string {
  const path = pathOrName.startsWith('assets/') ? pathOrName : getImgPath(pathOrName)
  return `${root}/${path.slice('assets/'.length)}`
}
