import type { SampleGroup } from '../../../lib_base/comm/sample'
import { CompanionSkillManagementLogic } from '../../../logic/companion/companion_skill_management_logic'
import { CompanionManageSkillItem } from '../../../model/companion/companion_manage_overview_resp'
import { CompanionSkillCard } from './skill_card'

const logic = new CompanionSkillManagementLogic()

const sample = (name: string, json: object) => ({
  name,
  view: () => <CompanionSkillCard logic={logic} skill={CompanionManageSkillItem.fromJson(json)} index={0} />,
})

export const samples: SampleGroup = {
  title: '技能卡片',
  samples: [
    sample('审核中，没有封面', {
      skillName: '语音聊天',
      contentReviewStatus: 'PENDING_APPROVAL',
      skillLevelName: '甜美音',
      description: '深夜也在，陪你聊到不想聊为止',
    }),
    sample('未通过', { skillName: '王者峡谷', contentReviewStatus: 'REJECTED', serviceItemCount: 3 }),
    sample('待完善', { skillName: '三角行动', contentReviewStatus: 'DRAFT' }),
  ],
}
