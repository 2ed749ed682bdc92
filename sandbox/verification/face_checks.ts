import { randomUUID } from 'node:crypto'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { RealPeople } from './real_people'

/** How long the kit that looks at the face accepts a check. */
const VALID_MS = 30 * 60_000

interface FaceCheck {
  readonly certifyId: string
  readonly userId: string
  readonly status: 'PROCESSING' | 'SUCCESS' | 'FAILED'
  readonly startedAt: number
  /** Known to the kit alone: the back end goes on offering such a check until it is told to begin a new one. */
  readonly hasExpired: boolean
}

const mismatch = '人脸与身份信息不一致，请重新认证'

/** Whether people are who they say. Each has one check at a time. */
export class FaceChecks {
  readonly #checks: Table<FaceCheck>
  readonly #withId
  readonly #people: RealPeople
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#checks = sandbox.world.table('face_checks')
    this.#withId = this.#checks.index(({ certifyId }) => certifyId)
    this.#people = sandbox.service(RealPeople)
    this.#now = sandbox.now
  }

  /** Where somebody stands, from the name to the face. */
  show(userId: string): object {
    const person = this.#people.find(userId)
    const isProved = this.#people.has(userId)
    const check = this.#checks.get(userId)
    return {
      realNameVerified: person !== undefined,
      realName: person?.realName,
      idCard: person?.idCard,
      authLevel: isProved ? 'ID_PRO' : person ? 'ID2_META' : 'NONE',
      faceAuthStatus: isProved ? 'SUCCESS' : (check?.status ?? 'NONE'),
      faceAuthMessage: this.failReasonOf(userId),
      certifyId: check?.status === 'PROCESSING' ? check.certifyId : '',
      lastPassedAt: person && isProved ? localTime(person.provedAt) : '',
    }
  }

  failReasonOf(userId: string): string {
    return !this.#people.has(userId) && this.#checks.get(userId)?.status === 'FAILED' ? mismatch : ''
  }

  /** Goes on with the check that runs, unless a new one is wanted. */
  begin(userId: string, isNew: boolean): object {
    if (!this.#people.find(userId)) throw new ApiError(403, '请先完成基础实名认证')
    if (this.#people.has(userId)) throw new ApiError(1013, '您已完成实人认证，无需重复认证')
    const running = this.#checks.get(userId)
    const certifyId = !isNew && running?.status === 'PROCESSING' ? running.certifyId : randomUUID()
    if (certifyId !== running?.certifyId) {
      const startedAt = this.#now()
      this.#checks.set(userId, { certifyId, userId, status: 'PROCESSING', startedAt, hasExpired: false })
    }
    return { certifyId, faceAuthStatus: 'PROCESSING' }
  }

  resultOf(userId: string, certifyId: string): object {
    const check = this.#checks.get(userId)
    if (check?.certifyId !== certifyId) throw new ApiError(404, '认证会话不存在')
    const passed = check.status === 'SUCCESS'
    const authLevel = passed ? 'ID_PRO' : 'ID2_META'
    return { certifyId, passed, authLevel, faceAuthStatus: check.status, message: this.failReasonOf(userId) }
  }

  /** The kit has seen a face, or lost the check. Gives what it answers the app. */
  judge(certifyId: string, verdict: unknown): string {
    const [check] = this.#withId(certifyId)
    const isOpen = check?.status === 'PROCESSING' && !check.hasExpired
    if (!isOpen || check.startedAt + VALID_MS < this.#now()) return 'NET_RESPONSE_INVALID'
    const { userId } = check
    switch (verdict) {
      case 'pass':
        this.#checks.update(userId, { status: 'SUCCESS' })
        this.#people.prove(userId)
        return '{"code":"1000"}'
      case 'fail':
        this.#checks.update(userId, { status: 'FAILED' })
        return JSON.stringify({ code: '2006', retMessageSub: mismatch })
      case 'expire':
        this.#checks.update(userId, { hasExpired: true })
        return 'NET_RESPONSE_INVALID'
    }
    throw new ApiError(400, '未知的核验结果')
  }
}
