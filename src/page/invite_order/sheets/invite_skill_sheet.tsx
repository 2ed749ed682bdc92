import type { ComponentChildren } from 'preact'
import { useEffect, useRef, useState } from 'preact/hooks'
import { useRoute } from '../../../lib_base/routers/route_context'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { InviteOrderSelection } from '../../../logic/invite_order/invite_order_selection'
import type { InviteOrderSkillOption } from '../../../model/invite_order/invite_order_publish_models'
import { MarqueeText } from '../marquee_text'
import { InviteSheet } from './invite_sheet'
import css from './invite_skill_sheet.module.css'
import { nameWithoutTag } from './name_without_tag'

type ChosenService = Required<Omit<InviteOrderSelection, 'priceOption'>>

interface SkillSheetProps {
  readonly skills: readonly InviteOrderSkillOption[]
  readonly chosen: InviteOrderSelection
}

/** Lets the publisher choose a skill, how good one must be at it, and what to do. */
export const showInviteSkillSheet = (props: SkillSheetProps) =>
  XDialog.showBottomSheet<ChosenService>({ builder: () => <SkillSheet {...props} /> })

function SkillSheet({ skills, chosen }: SkillSheetProps) {
  const route = useRoute()
  const body = useRef<HTMLDivElement>(null)
  const [{ skill, levelOne, levelTwo }, choose] = useState<Omit<InviteOrderSelection, 'priceOption'>>(chosen)
  // What is to be chosen next comes into sight below a long list.
  useEffect(() => {
    if (skill === chosen.skill && levelOne === chosen.levelOne) return
    body.current?.lastElementChild?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }, [skill, levelOne])
  return (
    <InviteSheet
      title="游戏/技能"
      sheetKey="invite_order_skill_sheet"
      confirmKey="invite_order_option_sheet_confirm_button"
      scrollRef={body}
      onConfirm={skill && levelOne && levelTwo && (() => route?.close({ skill, levelOne, levelTwo }))}
    >
      <Radios class={`${css.grid} ${css.skills}`} aria-label="游戏/技能">
        {skills.map((each, at) => (
          <Choice
            key={each.skillId}
            at={at}
            label={nameWithoutTag(each)}
            tag={each.skillTagLabel}
            isChosen={each.skillId === skill?.skillId}
            onChoose={() => choose({ skill: each })}
          />
        ))}
      </Radios>
      {skill && (
        <Section title={skill.levelOneLabel}>
          <Radios class={css.grid} aria-label={skill.levelOneLabel}>
            {skill.levelOneOptions.map((each, at) => (
              <Choice
                key={each.levelOneId}
                at={at}
                label={each.levelOneName}
                isChosen={each.levelOneId === levelOne?.levelOneId}
                onChoose={() => choose({ skill, levelOne: each })}
              />
            ))}
          </Radios>
        </Section>
      )}
      {skill && levelOne && (
        <Section title={skill.levelTwoLabel}>
          <Radios aria-label={skill.levelTwoLabel}>
            {levelOne.levelTwoOptions.map((each) => (
              <Radio
                key={each.levelTwoId}
                class={css.service}
                isSelected={each.levelTwoId === levelTwo?.levelTwoId}
                data-ink=""
                data-key={`invite_order_skill_service_${each.levelTwoId}`}
                onClick={() => choose({ skill, levelOne, levelTwo: each })}
              >
                <b>{each.levelTwoName}</b>
                {each.description && <span>{each.description}</span>}
              </Radio>
            ))}
          </Radios>
        </Section>
      )}
    </InviteSheet>
  )
}

const Section = ({ title, children }: { readonly title: string; readonly children: ComponentChildren }) => (
  <section class={css.section}>
    <h3>{title}</h3>
    {children}
  </section>
)

interface ChoiceProps {
  readonly at: number
  readonly label: string
  readonly tag?: string
  readonly isChosen: boolean
  readonly onChoose: () => void
}

const Choice = ({ at, label, tag = '', isChosen, onChoose }: ChoiceProps) => (
  <Radio
    class={css.choice}
    isSelected={isChosen}
    data-ink=""
    data-key={`invite_order_sheet_choice_${at}_${label}_${tag}`}
    onClick={() => !isChosen && onChoose()}
  >
    <MarqueeText text={label} dataKey={`invite_order_sheet_choice_label_${label}_${tag}`} />
    {tag && (
      <span class={css.tag} data-key={`invite_order_sheet_choice_tag_${label}_${tag}`}>
        {tag}
      </span>
    )}
  </Radio>
)
