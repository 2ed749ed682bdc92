const root = import.meta.env.VITE_ASSETS ?? '/src/assets'

export const getImgPath = (name: string): string => `assets/images/${name}.webp`

/**
 * The address of one of the app's own files in src/assets, by its path ("assets/home/a.webp") or, for a picture
 * of assets/images, by its bare name. Nothing is loaded before it is shown. What users navigate with must not wait for
 * that: such a picture lies in its page's code (`import icon from '….svg?inline'`) and is its own address.
 */
export function assetUrl(pathOrName: string): string {
  if (pathOrName.startsWith('data:')) return pathOrName
  const path = pathOrName.startsWith('assets/') ? pathOrName : getImgPath(pathOrName)
  return `${root}/${path.slice('assets/'.length)}`
}
