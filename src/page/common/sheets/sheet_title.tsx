import { useRoute } from '../../../lib_base/routers/route_context'
import { closePath, LineIcon } from '../icons/line_icon'
import css from './sheet_title.module.css'

interface SheetTitleProps {
  readonly title: string
  readonly closeKey?: string
}

/** The header of a sheet that can be closed without an answer. */
export function SheetTitle({ title, closeKey }: SheetTitleProps) {
  const route = useRoute()
  return (
    <div class={css.header}>
      <h2>{title}</h2>
      <button type="button" aria-label="关闭" data-key={closeKey} onClick={() => route?.close()}>
        <LineIcon path={closePath} size={20} />
      </button>
    </div>
  )
}
