import { answering, outsideApp } from '../core/outside_app'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml } from '../core/web_document'
import { linkKeys, type OutsideLogins, type OutsidePerson, type OutsidePlatform } from './outside_logins'

/** How each platform looks, and what its kit reports. */
const platforms = {
  wechat: {
    name: '微信',
    color: '#07c160',
    granted: (code: string) => ({ type: 'auth', errCode: 0, code }),
    refused: { type: 'auth', errCode: -4 },
  },
  qq: {
    name: 'QQ',
    color: '#1296f0',
    granted: (accessToken: string, openid: string) => ({ type: 'login', ret: 0, accessToken, openid }),
    refused: { type: 'login', ret: -2 },
  },
  douyin: {
    name: '抖音',
    color: '#fe2c55',
    granted: (authCode: string) => ({ code: 0, grantedPermission: 'user_info', authCode }),
    refused: { code: -2 },
  },
} as const

/** The other platforms' pages that ask whether the app may know who the user is. */
export function openAuthorisations(sandbox: Sandbox, logins: OutsideLogins): void {
  for (const platform of Object.keys(linkKeys) as OutsidePlatform[]) {
    const { name, color, granted, refused } = platforms[platform]
    outsideApp(sandbox, `/outside/${platform}`, (query, app) => {
      const state = query.get('state') ?? ''
      const row = (person: OutsidePerson & { isKnown: boolean }) => `
    <button ${answering({ ...granted(logins.grant(platform, person), person.id), state })}>
      <img src="${escapeHtml(app + person.avatar)}" alt="">
      <b>${escapeHtml(person.nickname)}</b>
      <small>${person.isKnown ? '已有玩伴账号' : '首次登录'}</small>
    </button>`
      return {
        title: `${name}授权登录`,
        hint: '玩伴 申请获得你的昵称、头像',
        color,
        body: `<main><h2>选择一个测试账号并同意</h2>${logins.accountsAt(platform).map(row).join('')}</main>
<footer><button ${answering({ ...refused, state })}>拒绝</button></footer>`,
      }
    })
  }
}
