import css from './review_tag.module.css'

interface ReviewTagProps {
  readonly keyPrefix: string
  readonly class?: string
}

/** Marks a change that is under review: others still see what was there before. */
export const ReviewTag = ({ keyPrefix, class: place = '' }: ReviewTagProps) => (
  <span class={`${css.tag} ${place}`} data-key={`${keyPrefix}_review_tag_审核中`}>
    审核中
  </span>
)
