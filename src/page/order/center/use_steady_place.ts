import type { RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'

type PlaceOf = (id: string) => number | undefined

/** Keeps the rows in sight where they are when others come or go above them. At its start a list shows what is new. */
export function useSteadyPlace(
  rows: readonly { readonly id: string }[],
  scroller: RefObject<HTMLElement | null>,
): RefObject<PlaceOf> {
  const placeOf = useRef<PlaceOf>(() => undefined)
  const before = useRef(rows)
  const top = scroller.current?.scrollTop ?? 0
  const stays = new Set(before.current === rows || top <= 0 ? [] : rows.map(({ id }) => id))
  const first = before.current.find(({ id }) => stays.has(id) && (placeOf.current!(id) ?? 0) >= top)
  const place = first && placeOf.current!(first.id)
  useLayoutEffect(() => {
    before.current = rows
    const now = first && placeOf.current!(first.id)
    if (scroller.current && now !== undefined && place !== undefined)
      scroller.current.scrollTop += now - place
  }, [rows])
  return placeOf
}
