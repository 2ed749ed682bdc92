import { useEffect, useRef, useState } from 'preact/hooks'
import { Camera } from '../camera/camera'
import { OutsideFrame } from '../outside_app/outside_app'
import css from './face_check_page.module.css'

export type FaceVerdict = 'pass' | 'fail' | 'expire'

interface FaceCheckPageProps {
  /** Without one the user has cancelled. */
  readonly onVerdict: (verdict?: FaceVerdict) => void
}

/** The check ends by itself before the app stops waiting for it. */
const PATIENCE_MS = 170_000

const buttons: readonly (readonly [name: string, text: string, verdict?: FaceVerdict])[] = [
  ['pass', '通过', 'pass'],
  ['fail', '未通过', 'fail'],
  ['cancel', '取消'],
  ['expire', '会话失效', 'expire'],
]

/** Shows the user's face, and lets them say what came of it. */
export function FaceCheckPage({ onVerdict }: FaceCheckPageProps) {
  useEffect(() => {
    const timer = setTimeout(() => onVerdict('expire'), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])
  return (
    <OutsideFrame label="人脸核验" dataKey="face_check" onBack={() => onVerdict()}>
      <main class={css.page}>
        <h2>请将面部置于框内</h2>
        <Mirror />
        <p>这里没有真正的人脸比对，画面不会离开本机。请选择核验结果：</p>
        <footer class={css.buttons}>
          {buttons.map(([name, text, verdict]) => (
            <button
              key={name}
              type="button"
              data-ink=""
              data-key={`face_check_${name}`}
              onClick={() => onVerdict(verdict)}
            >
              {text}
            </button>
          ))}
        </footer>
      </main>
    </OutsideFrame>
  )
}

function Mirror() {
  const box = useRef<HTMLDivElement>(null)
  const [hasFailed, setFailed] = useState(false)
  useEffect(() => {
    const opening = Camera.open('user')
    opening.then(
      (camera) => camera.show(box.current),
      () => setFailed(true),
    )
    return () => {
      opening.then(
        (camera) => camera.close(),
        () => {},
      )
    }
  }, [])
  return (
    <div class={css.mirror} ref={box}>
      {hasFailed && '无法打开相机'}
    </div>
  )
}
