/*
 * Draws a small labelled sign for a person's gender, picking its outline and its spoken label from
 * one table.
 */
import type { Gender } from '../../model/user/user_enums'
import css from './gender_mark.module.css'

const signs = {
  male: {
    label: '男',
    path: 'M9.6 6.4 12.2 3.8M9.4 3.8h2.8v2.8M10 9a3.2 3.2 0 1 1-6.4 0A3.2 3.2 0 0 1 10 9Z',
  },
  female: { label: '女', path: 'M8 9.4v3.8M6.2 11.4h3.6M11.2 6.2a3.2 3.2 0 1 1-6.4 0 3.2 3.2 0 0 1 6.4 0Z' },
}

/** Draws nothing for a person who hasn't said. */
export function GenderMark({ gender }: { readonly gender: Gender }) {
  if (gender === 'unknown') return null
  // The return above has ruled out unknown, so the type has narrowed to the keys of the table. A
  // further gender would need its own entry there.
  const { label, path } = signs[gender]
  return (
    <svg class={css.mark} data-gender={gender} viewBox="0 0 16 16" role="img" aria-label={label}>
      <path d={path} />
    </svg>
  )
}
