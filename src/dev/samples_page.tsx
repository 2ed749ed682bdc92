/*
 * Lists the sample groups, each under its title. A sample that can be opened becomes a button; any
 * other is drawn in place with its name as caption.
 */
import type { Sample, SampleGroup } from '../lib_base/comm/sample'
import css from './samples_page.module.css'

export const SamplesPage = ({ groups }: { groups: readonly SampleGroup[] }) => (
  <main class={css.page} data-key="samples_page">
    {groups.map((group) => (
      <section key={group.title} class={css.group}>
        <h1 class={css.title}>{group.title}</h1>
        <div class={css.samples}>
          {group.samples.map((sample) => (
            <SampleView key={sample.name} sample={sample} />
          ))}
        </div>
      </section>
    ))}
  </main>
)

/**
 * `open` decides: a sample that has both `open` and `view` shows only the button. Both forms carry
 * the name in `data-key`, so either can be found by it.
 */
const SampleView = ({ sample }: { sample: Sample }) =>
  sample.open ? (
    <button type="button" data-ink="" class={css.open} data-key={sample.name} onClick={() => sample.open?.()}>
      {sample.name}
    </button>
  ) : (
    <figure class={css.view} data-key={sample.name}>
      <figcaption class={css.name}>{sample.name}</figcaption>
      {sample.view?.()}
    </figure>
  )
