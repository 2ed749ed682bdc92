/*
 * Draws a row of buttons, one for each skill in home.top.categories, and a last one that opens the
 * full list. Nothing is kept here: the skills and the loading flag are read from the logic at
 * every drawing, and a tap goes back to it. Both kinds of button are built by CategoryItem, which
 * takes the picture as its child and so treats a network icon and a bundled one alike. The four
 * waiting places need both an empty list and a running load, so a reload leaves skills that are
 * already there on screen.
 */
import type { ComponentChild } from 'preact'
import more from '../../../assets/home/categories/more.svg?inline'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { HomeLogic } from '../../../logic/home/home_logic'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './home_header.module.css'

/** The skills that suit the user best, and the way to all others. While the first ones come, their places wait. */
export const HomeCategorySection = ({ home }: { home: HomeLogic }) => (
  <div class={css.categories}>
    {home.top.categories.map((skill) => (
      <CategoryItem
        key={skill.id}
        name={skill.name}
        tagLabel={skill.tagLabel}
        onTap={() => home.openSkillCompanions(skill)}
      >
        <HomeNetworkImage
          class={css.categoryImage}
          url={skill.iconUrl}
          width={44}
          height={44}
          circular
          dataKey={`home_category_icon_${skill.name}`}
          errorKeySuffix={`home_category_${skill.id}`}
          placeholderStyle="avatar"
          placeholderLabel={skill.name}
          placeholderForBlank
        />
      </CategoryItem>
    ))}
    {home.top.categories.length === 0 &&
      home.top.areCategoriesLoading &&
      [1, 2, 3, 4].map((place) => <i key={place} class={css.categoryPlace} />)}
    <CategoryItem name="更多" onTap={home.openAllSkills}>
      <LoadImage url={more} width={50} height={50} dataKey="home_category_icon_更多" />
    </CategoryItem>
  </div>
)

/**
 * Without a tagLabel no bubble is drawn, as for the last button, which passes none.
 */
interface CategoryItemProps {
  readonly name: string
  readonly tagLabel?: string
  readonly onTap: () => void
  readonly children: ComponentChild
}

/**
 * The name is part of the data-key, so two skills of one name share that key, though their list
 * keys, made from the id, still differ. The label 手游 gets an orange bubble, and any other label a
 * green one.
 */
const CategoryItem = ({ name, tagLabel, onTap, children }: CategoryItemProps) => (
  <button type="button" class={css.category} data-key={`home_category_item_${name}`} onClick={() => onTap()}>
    <span class={css.categoryIcon}>
      {children}
      {tagLabel && (
        <b
          class={css.categoryTag}
          data-key={`home_category_bubble_${tagLabel}`}
          style={{ background: tagLabel === '手游' ? '#ff7a45' : '#2ecc71' }}
        >
          {tagLabel}
        </b>
      )}
    </span>
    <span class={css.categoryName}>{name}</span>
    <i class={css.categoryInk} data-ink="" />
  </button>
)
