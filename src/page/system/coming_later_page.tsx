import { navigator } from '../../lib_base/routers/navigator'
import { definePage } from '../../lib_base/routers/page_entry'
import { XAppBar } from '../../lib_base/widgets/basic/x_app_bar'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import css from './coming_later_page.module.css'

/** Stands where a page isn't built yet. */
export const comingLaterPage = definePage({
  view: ({ route }) => {
    const isFirst = navigator.routes[0] === route
    return (
      <main class={css.page} data-key="coming_later_page">
        {!isFirst && <XAppBar title="" />}
        <section class={css.body}>
          <svg class={css.picture} viewBox="0 0 200 150" aria-hidden="true">
            <ellipse cx="100" cy="136" rx="70" ry="7" fill="#e3e9ee" />
            <path d="M52 60h96q10 0 10 10v46q0 10-10 10H52q-10 0-10-10V70q0-10 10-10z" fill="#fff" />
            <path d="M42 84V70q0-10 10-10h96q10 0 10 10v14z" fill="url(#coming_later_brand)" />
            <g stroke="#fff" stroke-width="9">
              <path d="M56 86l14-28M84 86l14-28M112 86l14-28M140 86l14-28" />
            </g>
            <g fill="#dfe6ea">
              <rect x="58" y="96" width="52" height="7" rx="3.5" />
              <rect x="58" y="109" width="34" height="7" rx="3.5" />
            </g>
            <path
              d="M128 44a13 13 0 0 1 17-17l-8 8 2 7 7 2 8-8a13 13 0 0 1-17 17l-30 44q-4 5-9 1t-1-9z"
              fill="#7d8b95"
            />
            <defs>
              <linearGradient id="coming_later_brand">
                <stop stop-color="#23c562" />
                <stop offset="0.5" stop-color="#7de02d" />
                <stop offset="1" stop-color="#1ddfb3" />
              </linearGradient>
            </defs>
          </svg>
          <h1 class={css.title}>这里还在布置</h1>
          <p>这个页面还没有做好，会在之后的版本中开放。</p>
          {!isFirst && (
            <div class={css.action}>
              <XButton
                variant="primaryGradient"
                text="返回"
                width={200}
                height={48}
                onPressed={() => route.close()}
              />
            </div>
          )}
        </section>
      </main>
    )
  },
})
