import type { ComponentChild } from 'preact'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import css from './person_list.module.css'

interface PersonListProps<Person> {
  readonly people: readonly Person[]
  readonly scroller: () => HTMLElement | null
  /** A person is drawn once. What changes in a row must be reactive. */
  readonly render: (person: Person) => ComponentChild
  /** Such as "visit_record": the list and its card are then found as "visit_record_list" and "…_card". */
  readonly keyPrefix: string
}

/** People below one another on one card. Only who is near the screen exists. */
export const PersonList = <Person extends { readonly id: string }>(props: PersonListProps<Person>) => (
  <div class={css.list} data-key={`${props.keyPrefix}_list`}>
    <div class={css.card} data-key={`${props.keyPrefix}_list_card`}>
      <VirtualMasonry
        items={props.people}
        columns={1}
        rowGap={0}
        columnGap={0}
        scroller={props.scroller}
        estimateHeight={() => 90}
        render={props.render}
      />
    </div>
  </div>
)

interface PersonRowProps {
  /** Such as "visit_record_item": the row and its name are then found as "visit_record_item_7" and "…_name_7". */
  readonly keyPrefix: string
  readonly id: string
  readonly name: string
  readonly avatar: ComponentChild
  /** Stands below the name. */
  readonly detail: ComponentChild
  /** Stands at the end. */
  readonly action?: ComponentChild
  readonly onTap?: () => void
}

export const PersonRow = ({ keyPrefix, id, name, avatar, detail, action, onTap }: PersonRowProps) => (
  <article class={css.row} data-key={`${keyPrefix}_${id}`}>
    <button type="button" class={css.person} data-ink="" disabled={!onTap} onClick={() => onTap?.()}>
      {avatar}
      <span class={css.words}>
        <b data-key={`${keyPrefix}_name_${id}`}>{name}</b>
        {detail}
      </span>
    </button>
    {action}
  </article>
)
