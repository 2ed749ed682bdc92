import { useEffect, useState } from 'preact/hooks'
import { navigator } from './navigator'
import type { AnyPage, PageEntry } from './page_entry'
import type { Route } from './route'

/** Draws the open routes, one above the other. */
export function RouteHost({ entries }: { entries: ReadonlyMap<string, PageEntry> }) {
  return navigator.routes.map((route) => (
    <section key={route.id} data-route={route.name} inert={route !== navigator.top}>
      {route.view ? route.view(route) : <PageHost route={route} entry={entries.get(route.name)} />}
    </section>
  ))
}

function PageHost({ route, entry }: { route: Route; entry: PageEntry | undefined }) {
  const [page, setPage] = useState<AnyPage>()
  useEffect(() => {
    entry?.load().then((loaded) => setPage(() => loaded))
  }, [entry])
  return page ? <OpenPage route={route} page={page} /> : null
}

function OpenPage({ route, page }: { route: Route; page: AnyPage }) {
  const [logic] = useState(() => {
    const created = page.create?.(route)
    created?.open()
    return created
  })
  useEffect(() => {
    logic?.onReady()
    return () => logic?.close()
  }, [logic])
  const View = page.view
  return <View logic={logic} route={route} />
}
