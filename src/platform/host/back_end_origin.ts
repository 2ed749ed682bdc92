import { parseUrl } from '../../lib_base/util/url'
import { pageOrigin } from './page_origin'

/** Fixed when the app is built; without a value the app speaks to the address that serves it. */
export const backEndOrigin: string = import.meta.env.VITE_API_ORIGIN || pageOrigin()

/** Two phones of one machine reach its back end as localhost and 127.0.0.1. */
const placeOf = (address: string): string | undefined =>
  parseUrl(address)?.host.replace(/^(.+\.localhost|127\.0\.0\.1)(?=:|$)/, 'localhost')

export const isBackEndAddress = (address: string): boolean => {
  const place = placeOf(address)
  return place !== undefined && place === placeOf(backEndOrigin)
}
