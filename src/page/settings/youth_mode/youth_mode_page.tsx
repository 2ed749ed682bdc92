/*
 * Shows whether youth mode is on, explains what it restricts and how it is used, and offers one
 * button to switch it. The page holds no state of its own: the status text, the explanation, the
 * button's label and its loading look are read from the logic. When the button is pressed the
 * logic takes over, and it gets passwords back through the function handed to it on creation,
 * which opens the password sheet over this page.
 */
import type { ComponentChildren } from 'preact'
import { definePage } from '../../../lib_base/routers/page_entry'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { YouthModeLogic } from '../../../logic/settings/youth_mode_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import css from './youth_mode_page.module.css'
import { showYouthModePasswordSheet } from './youth_mode_password_sheet'

export const youthModePage = definePage({
  // Runs with the page's own route, which both the password sheet and the back handling need.
  create(route) {
    // The logic names the step and awaits the digits, so it needn't know about the sheet. It gets
    // undefined when the user closes the sheet, and has to treat that as no password given.
    const logic = new YouthModeLogic({ askPassword: (step) => showYouthModePasswordSheet(route, step) })
    // The condition is a function because switching starts and ends long after this line has run;
    // a plain value would stay as it was at creation.
    route.interceptBack(() => logic.switching.isRunning)
    return logic
  },
  view: ({ logic }) => (
    <main class={css.page} data-key="youth_mode_page">
      <CommonAppBar title="青少年模式" backgroundColor="transparent" />
      <div class={css.content}>
        <YouthModeIllustration />
        <h2 class={css.status}>
          青少年模式：<b data-on={logic.isEnabled}>{logic.statusText}</b>
        </h2>
        <InfoSection title="模式限制：">
          <p>
            {logic.isEnabled
              ? '当前已开启青少年模式，需要输入密码关闭后，才可继续使用应用完整功能。'
              : '开启后会立即生效，需要先关闭青少年模式，才可继续进入应用完整内容。'}
          </p>
        </InfoSection>
        <InfoSection title="使用方法：">
          <p>1、开启时需要连续输入两次 4 位数字密码进行确认；</p>
          <p>2、关闭时输入一次已设置密码，校验成功后即可退出青少年模式。</p>
        </InfoSection>
      </div>
      <footer class={css.bar}>
        <XButton
          variant="primaryGradient"
          width="100%"
          dataKey="youth_mode_primary_button"
          text={logic.primaryButtonLabel}
          loading={logic.switching.isRunning}
          onPressed={() => void logic.handlePrimaryAction()}
        />
      </footer>
    </main>
  ),
})

/**
 * Frames a titled block of text. The paragraphs come in as children, so the first section can
 * change its wording with the state while the second stays fixed.
 */
const InfoSection = ({
  title,
  children,
}: {
  readonly title: string
  readonly children: ComponentChildren
}) => (
  <section class={css.info}>
    <h3>{title}</h3>
    {children}
  </section>
)

/** A shield over a young plant. */
const YouthModeIllustration = () => (
  <svg class={css.picture} viewBox="0 0 160 150" aria-hidden="true">
    <defs>
      <linearGradient id="youth_shield" x2="0" y2="1">
        <stop stop-color="#6fe8a4" />
        <stop offset="1" stop-color="#23c562" />
      </linearGradient>
    </defs>
    <ellipse cx="80" cy="138" rx="46" ry="6" fill="#23c562" opacity="0.14" />
    <path
      d="M80 10c16 11 33 16 52 17v42c0 32-20 50-52 61-32-11-52-29-52-61V27c19-1 36-6 52-17z"
      fill="url(#youth_shield)"
    />
    <path
      d="M80 23c13 8 26 12 41 13v33c0 25-15 39-41 49-26-10-41-24-41-49V36c15-1 28-5 41-13z"
      fill="#ffffff"
      opacity="0.28"
    />
    <path d="M80 100V68" fill="none" stroke="#ffffff" stroke-width="6" stroke-linecap="round" />
    <path
      d="M80 74C80 58 91 48 110 48c0 17-11 27-30 26zM80 84c0-13-9-21-25-21 0 14 9 22 25 21z"
      fill="#ffffff"
    />
    <g fill="#ffcf5c">
      <circle cx="24" cy="26" r="5" />
      <circle cx="142" cy="98" r="6" />
      <circle cx="14" cy="96" r="3.5" />
    </g>
  </svg>
)
