import { asMap, readText } from '../../lib_base/util/record_reader'
import { fetchEngine } from '../http/http_engine'
import type { OverApp } from '../outside_app/outside_app'
import type { AliyunFacePlugin } from './aliyun_face_plugin'
import { FaceCheckPage, type FaceVerdict } from './face_check_page'

/** Nobody looks at the face here: the user says what was seen, and the sandbox words the answer. */
export const localFacePlugin = (over: OverApp): AliyunFacePlugin => ({
  async init() {},
  getMetaInfos: async () => JSON.stringify({ deviceType: 'web' }),
  async verify({ certifyId }) {
    const judge = async (verdict: FaceVerdict): Promise<string> => {
      const reply = await fetchEngine.send({
        method: 'POST',
        url: '/api/outside/face-check',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ certifyId, verdict }),
      })
      return readText(asMap(JSON.parse(reply.body).data).answer)
    }
    const verdict = await over.show((shown) => <FaceCheckPage onVerdict={(seen) => shown.close(seen)} />)
      ?.closed
    return isVerdict(verdict) ? judge(verdict) : '1003,用户取消'
  },
})

const isVerdict = (value: unknown): value is FaceVerdict => typeof value === 'string'
