import { createContext } from 'preact'
import { useContext } from 'preact/hooks'
import type { Route } from './route'

export const RouteContext = createContext<Route | undefined>(undefined)

/** The page, dialog or sheet that a view stands in. */
export const useRoute = (): Route | undefined => useContext(RouteContext)
