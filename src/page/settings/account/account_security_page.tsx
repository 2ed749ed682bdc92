/*
 * Lists the account's mobile number, its linked platforms and the way to delete the account. Each
 * tile shows a status and colour worked out by the logic, and a tap starts the matching flow: the
 * mobile sheet, binding a platform, or the check that comes before deletion. This page's logic is
 * handed on to the sheet and the deletion page, which take their users and gateway from it.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import {
  AccountSecurityPageLogic,
  type BoundPlatform,
} from '../../../logic/settings/account_security_page_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { SettingsActionTile, SettingsCardGroup } from '../../common/menu/settings_action_tile'
import { openAccountLogoffPage } from './account_security_logoff_page'
import { showAccountSecurityMobileSheet } from './account_security_mobile_sheet'
import css from './account_security_page.module.css'

/**
 * Only the middle of the file name varies: icon('phone') gives
 * 'assets/settings/account_security/figma_phone_icon.svg'.
 */
const icon = (name: string) => `assets/settings/account_security/figma_${name}_icon.svg`

/**
 * The order here is the order on the page. Apple's icon lies in another folder and is a PNG, so
 * its path is written out and doesn't go through icon().
 */
const platforms: readonly { type: BoundPlatform; title: string; icon: string }[] = [
  { type: 'wechat', title: '微信', icon: icon('wechat') },
  { type: 'qq', title: 'QQ', icon: icon('qq') },
  { type: 'douyin', title: '抖音', icon: icon('douyin') },
  { type: 'apple', title: 'Apple', icon: 'assets/auth/apple_login_icon.png' },
]

export const accountSecurityPage = definePage({
  create: () => new AccountSecurityPageLogic(),
  // For the platforms, type is split off before the rest is spread, because it serves as key, data
  // key and argument to the logic and isn't meant for the tile. Deletion works through a callback:
  // checkLogoff gets a function that receives the check's result and opens the next page with it.
  // That function awaits the page, so its promise settles only when the page is gone.
  view: ({ logic, route }) => (
    <main class={css.page} data-key="account_security_page">
      <CommonAppBar title="账户与安全" />
      <div class={css.content}>
        <SettingsCardGroup>
          <SettingsActionTile
            dataKey="account_security_mobile"
            icon={icon('phone')}
            title="手机号"
            trailingText={logic.mobileStatusLabel}
            trailingColor={logic.mobileStatusColor}
            trailingSize={12}
            onTap={() => showAccountSecurityMobileSheet(route, logic)}
          />
          {platforms.map(({ type, ...tile }) => (
            <SettingsActionTile
              key={type}
              {...tile}
              dataKey={`account_security_${type}`}
              trailingText={logic.thirdPartyStatusLabel(type)}
              trailingColor={logic.thirdPartyStatusColor(type)}
              trailingSize={12}
              onTap={() => logic.bindThirdParty(type)}
            />
          ))}
        </SettingsCardGroup>
        <SettingsCardGroup>
          <SettingsActionTile
            dataKey="account_security_logoff"
            icon={icon('logoff')}
            title="注销账号"
            onTap={() =>
              logic.checkLogoff(async (check) => {
                // A user who has gone on to another page meanwhile stays there.
                if (route.isOnTop) await openAccountLogoffPage(check, logic)
              })
            }
          />
        </SettingsCardGroup>
      </div>
    </main>
  ),
})
