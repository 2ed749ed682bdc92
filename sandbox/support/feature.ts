/*
 * Takes in feedback about the app and reports about users or posts, and stores each in its own
 * table. Both routes read and check the request first, resolve the pictures through the uploads
 * service, and then share one storing step that recognises a repeated message. The same two tables
 * are handed to the report desk, which shows them on a web page.
 */
import { isDeepStrictEqual } from 'node:util'
import { isLongerThan } from '../../src/lib_base/util/characters'
import { readText, readTextList } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError, type UserCall } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Posts } from '../posts/posts'
import { Uploads } from '../uploads/uploads'
import { addReportDesk } from './report_desk'
import { type Feedback, type Report, reportReasons, type Sent } from './reports'

const FEEDBACK_LENGTH = 140
/** For how long the same text is taken for a repetition, sent because no answer came. */
const REPEAT_MS = 10 * 60_000

/** What users tell support: of the app, and of each other. */
export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const uploads = sandbox.service(Uploads)
  const feedbacks = sandbox.world.table<Feedback>('feedbacks')
  const reports = sandbox.world.table<Report>('reports')

  // The limit is the caller's: three pictures for feedback, five for a report. The user id comes
  // from the call, not from the body.
  const sent = ({ userId }: UserCall, pictures: unknown, limit: number) => {
    const imageUrls = readTextList(pictures).map((url) => uploads.uploaded(url))
    if (imageUrls.length > limit) throw new ApiError(400, `最多上传${limit}张图片`)
    return { userId, imageUrls }
  }

  /** Stores what a user told, once, and gives its id. */
  const keep = <T extends Sent>(table: Table<T>, kind: string, told: Omit<T, 'id' | 'sentAt'>): string => {
    const now = sandbox.now()
    // Compares everything but the id and time, so the sender and the order of the pictures count
    // too. The same text after nine minutes gives the earlier id; after exactly ten it is stored
    // anew. A repetition doesn't renew the stored time, so the ten minutes run from the first
    // message.
    const isRepeated = ({ id, sentAt, ...before }: Sent) =>
      now - sentAt < REPEAT_MS && isDeepStrictEqual(before, told)
    const known = table.all().find(isRepeated)
    if (known) return known.id
    // A number is drawn only once the message is known to be new, so repetitions leave no gaps.
    const id = `${kind}-${table.nextNumber()}`
    table.set(id, { ...told, id, sentAt: now } as T)
    return id
  }

  api.user('POST', '/api/v1/feedbacks', (call) => {
    const content = readText(call.body.content)
    if (content === '') throw new ApiError(400, '请输入反馈内容')
    if (isLongerThan(content, FEEDBACK_LENGTH)) throw new ApiError(400, `反馈内容最多${FEEDBACK_LENGTH}字`)
    return { id: keep(feedbacks, 'feedback', { content, ...sent(call, call.body.imageUrls, 3) }) }
  })

  /** Whom a report is about: the post's author, or the user. */
  const accused = (targetType: string, targetId: string): string => {
    // The author is read from the post itself, so the request can't name somebody else as the
    // accused.
    if (targetType === 'DYNAMIC_POST') return sandbox.service(Posts).get(targetId).authorUserId
    if (!['USER', 'USER_SPACE'].includes(targetType)) throw new ApiError(400, '举报对象不正确')
    if (!sandbox.service(Accounts).find(targetId)) throw new ApiError(404, '用户不存在')
    return targetId
  }

  api.user('POST', '/api/v1/reports', (call) => {
    const [targetType, targetId] = [readText(call.body.targetType), readText(call.body.targetId)]
    const [scene, reason] = [readText(call.body.scene), readText(call.body.reason)]
    const accusedUserId = accused(targetType, targetId)
    if (!['DYNAMIC_DETAIL', 'USER_SPACE'].includes(scene)) throw new ApiError(400, '举报来源不正确')
    // Looks at own keys only: "toString" is inherited by every plain object and would pass a check
    // with "in".
    if (!Object.hasOwn(reportReasons, reason)) throw new ApiError(400, '请选择举报理由')
    const report = { targetType, targetId, accusedUserId, scene, reason }
    const evidence = sent(call, call.body.evidenceImageUrls, 5)
    // Pictures are optional for feedback, but a report must have at least one.
    if (evidence.imageUrls.length === 0) throw new ApiError(400, '请上传图片证据')
    return { id: keep(reports, 'report', { ...report, ...evidence }), riskStatus: 'PENDING' }
  })

  addReportDesk(sandbox, { reports, feedbacks })
}
