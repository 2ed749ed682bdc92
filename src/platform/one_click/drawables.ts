import type { CSSProperties } from 'preact'
import { assetUrl } from '../../lib_base/util/asset_url'

const picture = (name: string): CSSProperties => ({
  background: `center / contain no-repeat url("${assetUrl(`assets/auth/${name}.svg`)}")`,
})

/** What the names of pictures in the page's configuration stand for. */
export const drawables: Readonly<Record<string, CSSProperties>> = {
  yidun_login_btn_bg: { background: 'var(--brand-gradient)', borderRadius: '10px' },
  yidun_switch_pill_bg: { background: '#f5f2ef', borderRadius: '13px' },
  yidun_switch_icon: picture('switch_icon'),
  yidun_wechat_icon: picture('wechat_login_icon'),
  yidun_douyin_icon: picture('douyin_login_icon'),
  yidun_qq_icon: picture('qq_login_icon'),
}
