/*
 * Asks which skill's score to look at and passes the answer to the logic. The sheet closes its
 * route with a skill id; the opening function waits for that id and then for `selectSkill`, so its
 * promise ends only after the selection has finished.
 */
import { useRoute } from '../../../lib_base/routers/route_context'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { CompanionScoreLogic } from '../../../logic/companion/companion_score_logic'
import { checkPath, LineIcon } from '../../common/icons/line_icon'
import css from './score_sheets.module.css'

/** Lets a companion look at the score of one skill. */
export async function showCompanionScoreSkillSheet(logic: CompanionScoreLogic): Promise<void> {
  const chosen = await XDialog.showBottomSheet<string>({ builder: () => <SkillSheet logic={logic} /> })
  // Compared with undefined, not tested for truth, so that a falsy id still counts as a choice.
  if (chosen !== undefined) await logic.selectSkill(chosen)
}

function SkillSheet({ logic }: { readonly logic: CompanionScoreLogic }) {
  const route = useRoute()
  // The entry for all skills comes first and is there even without a score, when the list of
  // skills counts as empty.
  const options = [{ companionSkillId: '', skillName: '全部技能' }, ...(logic.score?.skillOptions ?? [])]
  return (
    <XBottomDialogSheet surfaceKey="companion_score_skill_sheet" title="选择技能">
      <Radios class={css.options} aria-label="技能" isFinal>
        {options.map(({ companionSkillId: id, skillName }) => (
          <Radio
            key={id}
            class={css.option}
            data-ink=""
            data-key={`companion_score_skill_option_${id || 'all'}`}
            isSelected={id === logic.selectedSkillId}
            onClick={() => route?.close(id)}
          >
            <span>{skillName}</span>
            {id === logic.selectedSkillId && <LineIcon path={checkPath} size={20} />}
          </Radio>
        ))}
      </Radios>
    </XBottomDialogSheet>
  )
}
