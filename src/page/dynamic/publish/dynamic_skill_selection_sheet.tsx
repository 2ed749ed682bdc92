import type { ComponentChildren } from 'preact'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { DynamicPublishSkills } from '../../../logic/dynamic/publish/dynamic_publish_skills'
import type { DynamicPublishSkillOption } from '../../../model/dynamic/dynamic_publish'
import { checkPath, gamePadPath, LineIcon } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { SheetTitle } from '../../common/sheets/sheet_title'
import css from './dynamic_publish_sheets.module.css'

/** Lets a companion choose the skill that the post leads to, or none. */
export const showDynamicSkillSelectionSheet = (skills: DynamicPublishSkills, page: Route) =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '动态技能选择弹窗',
    builder: () => <DynamicSkillSelectionSheet skills={skills} />,
  })

function DynamicSkillSelectionSheet({ skills }: { readonly skills: DynamicPublishSkills }) {
  const route = useRoute()
  const optionProps = (option?: DynamicPublishSkillOption) => ({
    dataKey: `dynamic_publish_skill_option_${option?.id ?? 'none'}`,
    isSelected: skills.selected?.id === option?.id,
    onTap() {
      skills.selected = option
      route?.close()
    },
  })
  return (
    <XBottomDialogSheet
      surfaceKey="dynamic_publish_skill_sheet"
      borderRadius="16px 16px 0 0"
      headerPadding={{ left: 20, top: 24, right: 8 }}
      header={<SheetTitle title="选择关联技能" closeKey="dynamic_publish_skill_sheet_close" />}
      maxHeightFactor={0.66}
      scrollableBody
    >
      <Radios class={css.rows} aria-label="关联技能" isFinal>
        {skills.options.map((option) => (
          <SkillOptionTile key={option.id} {...optionProps(option)}>
            <SkillIcon url={option.iconUrl} />
            <span class={css.name}>
              <b>{option.skillName}</b>
              {option.priceText && <small>{option.priceText}</small>}
            </span>
          </SkillOptionTile>
        ))}
        <SkillOptionTile {...optionProps()}>
          <span class={css.name}>不关联技能</span>
        </SkillOptionTile>
      </Radios>
    </XBottomDialogSheet>
  )
}

interface SkillOptionTileProps {
  readonly dataKey: string
  readonly isSelected: boolean
  readonly onTap: () => void
  readonly children: ComponentChildren
}

const SkillOptionTile = ({ dataKey, isSelected, onTap, children }: SkillOptionTileProps) => (
  <Radio class={css.row} isSelected={isSelected} data-ink="" data-key={dataKey} onClick={() => onTap()}>
    {children}
    {isSelected && <LineIcon path={checkPath} size={20} />}
  </Radio>
)

const SkillIcon = ({ url }: { readonly url: string }) =>
  url === '' ? (
    <span class={css.icon}>
      <LineIcon path={gamePadPath} size={22} />
    </span>
  ) : (
    <HomeNetworkImage url={url} width={40} height={40} circular placeholderStyle="post" />
  )
