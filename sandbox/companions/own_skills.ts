import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { allSkills, type CatalogueSkill, findSkill } from '../skills/catalogue'
import { type CompanionSkill, Companions, type SkillOffer } from './companions'
import { newSkill } from './new_skill'
import { readOffer } from './offer_form'
import { Reviewer } from './reviewer'

/** What companions make of their own skills. Buyers see a change once it has passed its review. */
export class OwnSkills {
  readonly #sandbox: Sandbox
  readonly #companions: Companions

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#companions = sandbox.service(Companions)
    sandbox.every(1_000, () => this.#review())
  }

  /** In the companion's order. */
  of(userId: string): readonly CompanionSkill[] {
    this.#review()
    this.#companions.approved(userId)
    return this.#companions.skillsOf(userId)
  }

  find(userId: string, id: string): CompanionSkill {
    const skill = this.of(userId).find((each) => each.id === id)
    if (!skill) throw new ApiError(404, '技能不存在')
    return skill
  }

  addable(userId: string): readonly CatalogueSkill[] {
    const own = this.of(userId).map(({ skillId }) => skillId)
    return allSkills.filter(({ id }) => !own.includes(id))
  }

  /** Begins a skill, or gives the draft that was begun before. */
  create(userId: string, skillId: string): CompanionSkill {
    if (!findSkill(skillId)) throw new ApiError(404, '技能不存在')
    const own = this.of(userId).find((each) => each.skillId === skillId)
    if (own?.published) throw new ApiError(409, '你已经有这个技能了')
    if (own) return own
    const skill = newSkill(userId, skillId)
    const companion = this.#companions.approved(userId)
    this.#companions.setSkill(skill)
    this.#companions.set({ ...companion, companionSkillIds: [...companion.companionSkillIds, skill.id] })
    return skill
  }

  submit(userId: string, id: string, form: Readonly<Record<string, unknown>>): CompanionSkill {
    const skill = this.find(userId, id)
    const gender = this.#sandbox.service(Accounts).find(userId)?.gender ?? ''
    const submitted: CompanionSkill = {
      ...skill,
      draft: readOffer(form, skill, gender),
      reviewStatus: 'PENDING_APPROVAL',
      reviewRemark: '',
      submittedAt: this.#sandbox.now(),
    }
    this.#companions.setSkill(submitted)
    return submitted
  }

  /** The ids must name each of the companion's skills once. */
  reorder(userId: string, ids: readonly unknown[]): void {
    const own = this.of(userId).map(({ id }) => id)
    const companionSkillIds = own.toSorted((a, b) => ids.indexOf(a) - ids.indexOf(b))
    if (ids.length !== own.length || companionSkillIds.some((id, at) => id !== ids[at]))
      throw new ApiError(409, '技能列表已变化，请刷新后重试')
    this.#companions.set({ ...this.#companions.approved(userId), companionSkillIds })
  }

  /** Buyers see what is on the shelf. What isn't through its review can't be put there, or taken away. */
  putOnShelf(userId: string, id: string, isOnShelf: boolean): CompanionSkill {
    const skill = { ...this.find(userId, id), isOnShelf }
    if (skill.reviewStatus !== 'NONE') throw new ApiError(409, '技能审核通过后才能切换')
    this.#companions.setSkill(skill)
    return skill
  }

  #review(): void {
    const reviewer = this.#sandbox.service(Reviewer)
    for (const { id, draft, submittedAt } of this.#companions.skillsInReview()) {
      const remark = draft && reviewer.verdictOn(textOf(draft), submittedAt)
      if (remark !== undefined) this.decide(id, remark)
    }
  }

  /** The remark says what there is against the draft; '' publishes it. */
  decide(id: string, reviewRemark: string): void {
    const submitted = this.#companions.skillsInReview().find((each) => each.id === id)
    if (!submitted?.draft) throw new ApiError(404, '没有等待审核的技能')
    const { draft, ...skill } = submitted
    this.#companions.setSkill(
      reviewRemark
        ? { ...skill, draft, reviewStatus: 'REJECTED', reviewRemark }
        : { ...skill, published: draft, reviewStatus: 'NONE', approvedAt: this.#sandbox.now() },
    )
    const name = `你的技能「${findSkill(skill.skillId)?.name}」`
    const news = reviewRemark
      ? {
          content: `${name}未通过审核：${reviewRemark}。`,
          button: { text: '去修改', path: '/companion/skill-management' },
        }
      : { content: `${name}已通过审核。` }
    this.#sandbox.service(ImService).sendNotice(skill.userId, news)
  }
}

const textOf = ({ introduction, serviceItems }: SkillOffer): string =>
  [introduction, ...serviceItems.flatMap(({ name, description }) => [name, description])].join()
