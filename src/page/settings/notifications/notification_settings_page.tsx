/*
 * Offers a switch for each kind of notification the user can turn on or off. A table describes the
 * rows, and each row uses its setting's name to read the value from the logic's snapshot and to
 * write the new one back. The switches keep no value of their own, so they show whatever the
 * snapshot says.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import {
  type NotificationSetting,
  NotificationSettingsPageLogic,
} from '../../../logic/settings/notification_settings_page_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { PillSwitch } from '../../common/buttons/pill_switch'
import css from './notification_settings_page.module.css'

interface TileTexts {
  /**
   * Serves as the row's key, as index into the snapshot and as argument to logic.set, so it has to
   * name a field of the snapshot.
   */
  readonly setting: NotificationSetting
  /**
   * The base of two keys: 'notification_settings_live_start' gives one ending in '_row' for the
   * row and one ending in '_switch' for the switch.
   */
  readonly dataKey: string
  readonly title: string
  readonly subtitle: string
}

/**
 * A further setting of the same kind needs only an entry here, provided the NotificationSetting
 * type and the snapshot know it.
 */
const tiles: readonly TileTexts[] = [
  {
    setting: 'chatMessageEnabled',
    dataKey: 'notification_settings_chat_message',
    title: '聊天消息',
    subtitle: '接收聊天会话中的新消息提醒',
  },
  {
    setting: 'liveStartNotificationEnabled',
    dataKey: 'notification_settings_live_start',
    title: '接收开播通知',
    subtitle: '关注对象开播时优先提醒你',
  },
]

interface NotificationSwitchTileProps extends TileTexts {
  /**
   * All rows share this one logic. While its isAsking is true, every switch gets undefined for
   * onChanged, so no second change can start from here in the meantime.
   */
  readonly logic: NotificationSettingsPageLogic
}

export const notificationSettingsPage = definePage({
  create: () => new NotificationSettingsPageLogic(),
  view: ({ logic }) => (
    <main class={css.page} data-key="notification_settings_page">
      <CommonAppBar title="通知设置" />
      <div class={css.content}>
        <section class={css.card}>
          {tiles.map((texts) => (
            <NotificationSwitchTile key={texts.setting} {...texts} logic={logic} />
          ))}
        </section>
        <p class={css.hint}>开启通知时会请求系统通知权限；本地偏好用于控制消息和开播提醒类型。</p>
      </div>
    </main>
  ),
})

/** A tap anywhere on the row flips the switch. */
const NotificationSwitchTile = ({
  logic,
  setting,
  dataKey,
  title,
  subtitle,
}: NotificationSwitchTileProps) => (
  <label class={css.tile} data-key={`${dataKey}_row`}>
    <div class={css.texts}>
      <h2>{title}</h2>
      <p>{subtitle}</p>
    </div>
    <PillSwitch
      value={logic.snapshot[setting]}
      onChanged={logic.isAsking ? undefined : (isOn) => void logic.set(setting, isOn)}
      width={48}
      height={28}
      thumbSize={22}
      label={title}
      dataKey={`${dataKey}_switch`}
    />
  </label>
)
