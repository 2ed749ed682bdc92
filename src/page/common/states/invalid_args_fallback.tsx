import { useLayoutEffect } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'

interface InvalidArgsFallbackProps {
  readonly message: string
  readonly route: Route
}

/** In the place of a page that was opened without what it needs: it says so, and goes. */
export function InvalidArgsFallback({ message, route }: InvalidArgsFallbackProps) {
  useLayoutEffect(() => {
    AppToast.show(message)
    route.close()
  }, [])
  return null
}
