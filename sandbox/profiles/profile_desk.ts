/*
 * Shows a web page with a card for each pending profile review, and takes the decision back
 * through a guest endpoint. Both work on ProfileReviews, which applies an accepted value and tells
 * the user.
 */
import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, sendsForms, showSent, webDocument } from '../core/web_document'
import { type ProfileReview, ProfileReviews, type ReviewedPart, reviewedParts } from './profile_reviews'

/** Where whoever runs the sandbox looks at what users want others to see of them. */
export function addProfileDesk(sandbox: Sandbox): void {
  const reviews = sandbox.service(ProfileReviews)

  sandbox.api.guest('POST', '/api/sandbox/profile-reviews', ({ body }) => {
    const part = readText(body.part)
    // Asks for own keys only, so that inherited names such as toString don't pass and the cast
    // below holds.
    if (!Object.hasOwn(reviewedParts, part)) throw new ApiError(404, '没有这一项')
    // Any action other than accept counts as a refusal.
    reviews.decide(readText(body.user), part as ReviewedPart, body.action === 'accept')
  })

  // Wrapping and flattening treats one text and a list of photos alike. An empty list leaves
  // nothing to show, so the card says that it is a deletion.
  const card = ({ userId, part, value }: ProfileReview): string => {
    const name = sandbox.service(Accounts).nameOf(userId)
    return `<form class="card" data-user="${userId}" data-part="${part}">
<b>${escapeHtml(`${name} · ${reviewedParts[part].label}`)}</b>${[value].flat().map(showSent).join('') || '<p>（删除）</p>'}
<button class="button" name="accept">通过</button><button class="button plain" name="refuse">不通过</button></form>`
  }
  sandbox.webPage('/desk/profiles', () =>
    webDocument({
      title: '资料审核',
      body: `<h1>资料审核</h1><p class="hint">哪些内容先审后发，在<a href="/desk">后台</a>里设置。</p>
${reviews.pending().map(card).join('') || '<p class="hint">没有等待审核的资料。</p>'}`,
      script: sendsForms('/api/sandbox/profile-reviews'),
    }),
  )
}
