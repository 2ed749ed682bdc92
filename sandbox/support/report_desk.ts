/*
 * Builds the web page that lists reports and feedback. Both kinds are turned into the same card,
 * reports with a title naming the two users and the post, if there is one. Names and posts are
 * looked up as the page is built, so it shows them as they are then.
 */
import { Accounts } from '../accounts/accounts'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { escapeHtml, showEvidence, webDocument } from '../core/web_document'
import { Posts } from '../posts/posts'
import { type Feedback, type Report, reportReasons } from './reports'

interface Boxes {
  readonly reports: Table<Report>
  readonly feedbacks: Table<Feedback>
}

/** Where whoever runs the sandbox reads what users tell support, the latest first. */
export function addReportDesk(sandbox: Sandbox, { reports, feedbacks }: Boxes): void {
  const nameOf = (userId: string) => sandbox.service(Accounts).nameOf(userId)
  // Title and text are escaped here, so callers pass them as plain text.
  const card = (title: string, text: string, { imageUrls, sentAt }: Report | Feedback) =>
    `<div class="card"><b>${escapeHtml(title)}</b><p>${escapeHtml(text)}</p>
${showEvidence(imageUrls)}
<p class="hint">${localTime(sentAt).replace('T', ' ')}</p></div>`

  const reportCard = (report: Report) => {
    const { userId, accusedUserId, targetType, targetId, reason } = report
    const post = sandbox.service(Posts).find(targetId)
    // A post is quoted by its text, called a picture if it has none, or marked as deleted if it is
    // gone.
    const what = targetType === 'DYNAMIC_POST' ? ` 的动态「${post ? post.text || '图片' : '已删除'}」` : ''
    return card(
      `${nameOf(userId)} 举报 ${nameOf(accusedUserId)}${what}`,
      reportReasons[report.reason] ?? reason,
      report,
    )
  }
  const feedbackCard = (feedback: Feedback) => card(nameOf(feedback.userId), feedback.content, feedback)
  // No cards join to an empty string, which gives way to the hint.
  const list = (cards: readonly string[]) => cards.toReversed().join('') || '<p class="hint">还没有。</p>'

  sandbox.webPage('/desk/reports', () =>
    webDocument({
      title: '举报与反馈',
      body: `<h1>举报与反馈</h1>
<h2>举报</h2>${list(reports.all().map(reportCard))}
<h2>反馈</h2>${list(feedbacks.all().map(feedbackCard))}`,
    }),
  )
}
