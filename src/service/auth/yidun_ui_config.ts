/*
 * Builds the settings map for the one-tap login page by laying fixed app values over a stored
 * base. `loadYidunUiConfig` awaits its loader, turns away an answer that isn't a map, and then
 * spreads the base first so that the keys listed after it win. The extra views come from the
 * module-level `widgets` list, which goes into the result by reference and not as a copy.
 */
import { AppApiConfig } from '../../config/app_api_config'
import { isMap, type JsonMap } from '../../lib_base/util/record_reader'

const centred = { centerHorizontal: true, isGravityCenter: true }
const switchMobile = { clickable: true, action: 'switchMobileAction' }

/**
 * `place` is spread after `top` but before the size, so a caller could move an icon up or down but
 * can't change its width, height or image. For 'qq_icon' the image path becomes 'yidun_qq_icon'.
 */
const icon = (viewId: string, action: string, place: JsonMap): JsonMap => ({
  viewId,
  type: 'ImageView',
  top: 230,
  ...place,
  width: 40,
  height: 40,
  backgroundImgPath: `yidun_${viewId}`,
  clickable: true,
  action,
})

/** What the app adds to the operator's page, in the kit's own units. */
const widgets: readonly JsonMap[] = [
  {
    viewId: 'title',
    type: 'TextView',
    top: 18,
    width: 180,
    height: 34,
    text: '登录账号',
    fontDp: 28,
    isBold: false,
    textColor: '#252525',
    clickable: false,
    ...centred,
  },
  {
    viewId: 'subtitle',
    type: 'TextView',
    top: 56,
    width: 263,
    height: 20,
    text: '建议登录账号，数据不丢失',
    fontDp: 13,
    textColor: '#8B817A',
    clickable: false,
    ...centred,
  },
  {
    viewId: 'switch_pill_bg',
    type: 'TextView',
    top: 86,
    right: 48,
    width: 48,
    height: 25,
    backgroundImgPath: 'yidun_switch_pill_bg',
    ...switchMobile,
  },
  {
    viewId: 'switch_icon',
    type: 'ImageView',
    top: 93,
    right: 80,
    width: 10,
    height: 10,
    backgroundImgPath: 'yidun_switch_icon',
    ...switchMobile,
  },
  {
    viewId: 'switch_label',
    type: 'TextView',
    top: 88,
    right: 52,
    width: 24,
    height: 20,
    text: '换号',
    fontDp: 12,
    textColor: '#8B817A',
    isGravityCenter: true,
    ...switchMobile,
  },
  icon('wechat_icon', 'wechatLoginAction', { left: 102 }),
  icon('douyin_icon', 'douyinLoginAction', { centerHorizontal: true }),
  icon('qq_icon', 'qqLoginAction', { right: 102 }),
]

/** The operator's page as this app wants it: the stored look, with the app's own keys over it. */
export async function loadYidunUiConfig(load: () => Promise<unknown> = loadAsset): Promise<JsonMap> {
  const base = await load()
  if (!isMap(base)) throw new Error('易盾 UI 配置格式无效')
  // A stored `navHeight` of 44 would come out as 0, while stored keys that aren't named here pass
  // through. A stored `widgets` list is replaced whole, not merged.
  return {
    ...base,
    navHeight: 0,
    loginBtnText: '本机号码一键登录',
    loginBtnTextDpSize: 16,
    isLoginBtnBold: true,
    loginBtnHeight: 56,
    loginBtnBackgroundRes: 'yidun_login_btn_bg',
    maskNumberTopYOffset: 80,
    loginBtnTopYOffset: 150,
    enterAnimation: 'yidun_bottom_dialog_enter',
    exitAnimation: 'yidun_bottom_dialog_exit',
    protocolLink: AppApiConfig.userAgreementUrl,
    protocol2Link: AppApiConfig.privacyPolicyUrl,
    maskNumberTf: '',
    widgets,
  }
}

/**
 * The import sits inside the function, so the JSON is loaded when the settings are first asked for
 * and not along with this module.
 */
const loadAsset = async (): Promise<unknown> =>
  (await import('../../assets/yidun/android-light-config.json')).default
