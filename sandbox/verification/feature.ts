import { readText } from '../../src/lib_base/util/record_reader'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { FaceChecks } from './face_checks'
import { RealPeople } from './real_people'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const people = sandbox.service(RealPeople)
  const checks = sandbox.service(FaceChecks)
  const path = '/api/v1/real-person-auth'

  api.user('GET', `${path}/status`, ({ userId }) => checks.show(userId))
  api.user('POST', `${path}/init`, ({ userId, body }) => {
    people.register(userId, readText(body.certName), readText(body.certNo))
    return { needFaceAuth: true, realNameAuthResult: 'SUCCESS', certifyId: '' }
  })
  api.user('POST', `${path}/face/init`, ({ userId, body }) => {
    if (readText(body.metaInfo) === '') throw new ApiError(400, '缺少设备信息')
    return checks.begin(userId, body.forceNewSession === true)
  })
  api.user('GET', `${path}/face/result`, ({ userId, query }) =>
    checks.resultOf(userId, query.certifyId ?? ''),
  )

  // The outside service that looks at faces: it knows a check by its id alone.
  api.guest('POST', '/api/outside/face-check', ({ body }) => ({
    answer: checks.judge(readText(body.certifyId), body.verdict),
  }))
}
