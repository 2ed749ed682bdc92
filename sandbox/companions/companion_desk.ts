import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, sendsForms, showSent, webDocument } from '../core/web_document'
import { findSkill } from '../skills/catalogue'
import { Applications, FIRST_SKILL } from './applications'
import { Companions, itemPriceText, type SkillOffer } from './companions'
import { InviteNotes } from './invite_notes'
import { OwnSkills } from './own_skills'
import { Reviewer, usualObjection } from './reviewer'

interface Submission {
  readonly kind: 'application' | 'skill' | 'note'
  readonly id: string
  readonly userId: string
  readonly title: string
  readonly contents: readonly string[]
}

/** Where whoever runs the sandbox reads what companions send in, before it passes by itself. */
export function addCompanionDesk(sandbox: Sandbox): void {
  const applications = sandbox.service(Applications)
  const skills = sandbox.service(OwnSkills)
  const notes = sandbox.service(InviteNotes)
  const reviewer = sandbox.service(Reviewer)

  sandbox.api.guest('POST', '/api/sandbox/companion-reviews', ({ body }) => {
    const id = readText(body.id)
    const remark = body.action === 'accept' ? '' : readText(body.reason) || usualObjection
    if (body.kind === 'application') applications.decide(id, remark)
    else if (body.kind === 'skill') skills.decide(id, remark)
    else if (body.kind === 'note') notes.decide(id, remark === '')
    else throw new ApiError(404, '没有这一项')
  })

  const pending = (): readonly Submission[] => [
    ...applications.pending().map(({ userId, offer }) => ({
      kind: 'application' as const,
      id: userId,
      userId,
      title: '申请成为陪玩师',
      contents: contentsOf(offer, FIRST_SKILL),
    })),
    ...sandbox
      .service(Companions)
      .skillsInReview()
      .map(({ id, userId, skillId, draft }) => ({
        kind: 'skill' as const,
        id,
        userId,
        title: `技能「${findSkill(skillId)?.name}」`,
        contents: draft ? contentsOf(draft, skillId) : [],
      })),
    ...notes.pending().map(({ userId, content }) => ({
      kind: 'note' as const,
      id: userId,
      userId,
      title: '邀约小纸条',
      contents: [content],
    })),
  ]

  const card = ({ kind, id, userId, title, contents }: Submission): string => {
    const name = sandbox.service(Accounts).nameOf(userId)
    const reason =
      '<input class="field" name="reason" placeholder="不通过的理由，对方会看到" maxlength="100" required>'
    return `<form class="card" data-kind="${kind}" data-id="${escapeHtml(id)}">
<b>${escapeHtml(`${name} · ${title}`)}</b>${contents.map(showSent).join('')}${kind === 'note' ? '' : reason}
<button class="button" name="accept" formnovalidate>通过</button><button class="button plain" name="refuse">不通过</button></form>`
  }
  sandbox.webPage('/desk/companions', () =>
    webDocument({
      title: '审核陪玩师',
      body: `<h1>审核陪玩师</h1><p class="hint">没有人处理的，${reviewer.timeText}自动审核：写有「驳回」的不通过，其他都通过。时间在<a href="/desk">后台</a>里设置。</p>
${pending().map(card).join('') || '<p class="hint">没有等待审核的内容。</p>'}`,
      script: sendsForms('/api/sandbox/companion-reviews'),
    }),
  )
}

function contentsOf({ levelId, introduction, ...offer }: SkillOffer, skillId: string): readonly string[] {
  const level = findSkill(skillId)?.levels.find(({ id }) => id === levelId)?.name
  const services = offer.serviceItems.map(
    (item) => `${item.name}，${itemPriceText(item)}。${item.description}`,
  )
  return [`${level}`, introduction, ...services, offer.voiceUrl, ...offer.screenshotUrls]
}
