import type { ComponentChild } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import { darkIcons, type SystemBarStyle, setSystemBars } from '../../../platform/system_bars/system_bars'
import { useRoute } from '../../routers/route_context'

/** The regions on the screen; the one that came last decides. */
const shown: { readonly style: SystemBarStyle }[] = []

const apply = () => setSystemBars(shown.at(-1)?.style ?? darkIcons)

/** Gives the system's bars a style for as long as what is in it can be seen. */
export function AppSystemUiRegion({ style, children }: { style: SystemBarStyle; children: ComponentChild }) {
  const isVisible = useRoute()?.isVisible ?? true
  useLayoutEffect(() => {
    if (!isVisible) return
    const region = { style }
    shown.push(region)
    apply()
    return () => {
      shown.splice(shown.indexOf(region), 1)
      apply()
    }
  }, [isVisible, style])
  return <>{children}</>
}
