import { from, jsonRecord, member, text, truthBy } from '../../lib_base/util/json_record'
import { pick, readMember, readTruth, type TruthRule } from '../../lib_base/util/record_reader'

/** How surely somebody is known. */
export const RealPersonAuthLevel = {
  none: 'NONE',
  /** By name and number. */
  id2Meta: 'ID2_META',
  /** By their face, too. */
  idPro: 'ID_PRO',
} as const
export type RealPersonAuthLevel = keyof typeof RealPersonAuthLevel

export const RealPersonFaceAuthStatus = {
  none: 'NONE',
  processing: 'PROCESSING',
  success: 'SUCCESS',
  failed: 'FAILED',
} as const
export type RealPersonFaceAuthStatus = keyof typeof RealPersonFaceAuthStatus

export const RealPersonAuthPageStage = {
  unverified: 'UNVERIFIED',
  verified: 'VERIFIED',
  faceProcessing: 'FACE_PROCESSING',
  faceFailed: 'FACE_FAILED',
} as const
export type RealPersonAuthPageStage = keyof typeof RealPersonAuthPageStage

/** Where somebody stands whose name is proved. */
const faceStages: Readonly<Record<RealPersonFaceAuthStatus, RealPersonAuthPageStage>> = {
  none: 'verified',
  processing: 'faceProcessing',
  success: 'verified',
  failed: 'faceFailed',
}

const authTruth: TruthRule = { yes: ['true', '1', 'yes', 't'] }

const verifiedKeys = ['realNameVerified', 'real_name_verified', 'realNameStatus', 'real_name_status'] as const
const faceStatus = member(RealPersonFaceAuthStatus, 'none', 'faceAuthStatus', 'face_auth_status')

/** How far somebody's verification has come. */
export class RealPersonAuthStatusResp extends jsonRecord({
  stage: from((json): RealPersonAuthPageStage => {
    const stage = pick(json, 'stage', 'authStage', 'auth_stage')
    if (stage !== undefined) return readMember(stage, RealPersonAuthPageStage, 'unverified')
    if (!readTruth(pick(json, ...verifiedKeys), false, authTruth)) return 'unverified'
    return faceStages[faceStatus.read(json, '')]
  }),
  realNameVerified: truthBy(authTruth, ...verifiedKeys),
  /** Shown only in part, like the number of the identity card. */
  realName: text('realName', 'real_name', 'maskedRealName'),
  idCard: text('idCard', 'id_card', 'maskedIdCard'),
  authLevel: member(RealPersonAuthLevel, 'none', 'authLevel', 'auth_level'),
  faceAuthStatus: faceStatus,
  faceAuthMessage: text(
    'faceAuthMessage',
    'face_auth_message',
    'failReason',
    'fail_reason',
    'faceFailReason',
    'face_fail_reason',
  ),
  /** The id of the face check that is under way, if any. */
  certifyId: text('certifyId', 'certify_id'),
  /** As it was sent. */
  lastPassedAt: text('lastPassedAt', 'last_passed_at', 'faceAuthPassedAt', 'face_auth_passed_at'),
}) {
  get hasPassed(): boolean {
    return this.authLevel === 'idPro' && this.faceAuthStatus === 'success'
  }

  get hasMaskedIdentityInfo(): boolean {
    return this.realName !== '' || this.idCard !== ''
  }
}

export class RealPersonFaceAuthInitResp extends jsonRecord({
  certifyId: text('certifyId', 'certify_id'),
  faceAuthStatus: faceStatus,
}) {}

/** What came of a face check. */
export class RealPersonFaceAuthResultResp extends jsonRecord({
  certifyId: text('certifyId', 'certify_id'),
  passed: truthBy(authTruth),
  authLevel: member(RealPersonAuthLevel, 'none', 'authLevel', 'auth_level'),
  faceAuthStatus: from((json): RealPersonFaceAuthStatus => {
    const isSilent = pick(json, 'faceAuthStatus', 'face_auth_status') === undefined
    return isSilent && readTruth(json.passed, false, authTruth) ? 'success' : faceStatus.read(json, '')
  }),
  subCode: text('subCode', 'sub_code'),
  message: text('message', 'faceAuthMessage', 'face_auth_message', 'failReason', 'fail_reason'),
}) {}
