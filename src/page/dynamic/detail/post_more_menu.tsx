import { useLayoutEffect, useState } from 'preact/hooks'
import { useRoute } from '../../../lib_base/routers/route_context'
import css from './post_more_menu.module.css'

/** What else can be done with a post, in a small box below its button. */
export function PostMoreMenu({ onReport }: { readonly onReport: () => void }) {
  const route = useRoute()
  const [isOpen, setOpen] = useState(false)
  const close = () => setOpen(false)
  useLayoutEffect(() => {
    if (!isOpen) return
    return route?.interceptBack(() => {
      close()
      return true
    })
  }, [isOpen, route])
  return (
    <div class={css.menu}>
      <button
        type="button"
        class={css.more}
        data-ink=""
        data-key="dynamic_detail_more"
        aria-label="更多"
        aria-expanded={isOpen}
        onClick={() => setOpen(true)}
      >
        <svg width="20" height="20" viewBox="0 0 20 20" fill="currentColor" aria-hidden="true">
          <path d="M10 2.3a1.7 1.7 0 1 1 0 3.4 1.7 1.7 0 0 1 0-3.4zm0 6a1.7 1.7 0 1 1 0 3.4 1.7 1.7 0 0 1 0-3.4zm0 6a1.7 1.7 0 1 1 0 3.4 1.7 1.7 0 0 1 0-3.4z" />
        </svg>
      </button>
      {isOpen && (
        <>
          <div class={css.beside} data-key="dynamic_detail_more_beside" onClick={close} />
          <button
            type="button"
            class={css.item}
            data-key="dynamic_detail_report"
            onClick={() => {
              close()
              onReport()
            }}
          >
            举报
          </button>
        </>
      )}
    </div>
  )
}
