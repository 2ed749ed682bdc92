/*
 * Asks for a four-digit password on a bottom sheet with its own number keys. The caller names a
 * step, which picks the wording, and awaits a promise that the sheet's route settles on closing.
 * The sheet keeps the digits typed so far, the dots show their count, and the keys report presses
 * back to it. There is no confirm button: the fourth digit closes the sheet by itself. Comparing
 * or checking passwords is left to the caller.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { YouthModePasswordFlowStep } from '../../../logic/settings/youth_mode_logic'
import { LineIcon } from '../../common/icons/line_icon'
import { SheetTitle } from '../../common/sheets/sheet_title'
import css from './youth_mode_password_sheet.module.css'

interface YouthModePasswordPromptConfig {
  readonly title: string
  readonly description: string
  readonly note: string
}

/**
 * The Record type demands wording for every step, so a new step in the logic won't compile until
 * it has an entry here.
 */
const prompts: Readonly<Record<YouthModePasswordFlowStep, YouthModePasswordPromptConfig>> = {
  create: {
    title: '设置青少年模式密码',
    description: '请输入 4 位数字密码',
    note: '开启时需要连续输入两次，用于确认密码。',
  },
  confirm: {
    title: '请再次输入一次',
    description: '请确认刚刚设置的 4 位数字密码',
    note: '两次输入一致后，青少年模式才会正式开启。',
  },
  disable: {
    title: '请输入密码',
    description: '输入已设置密码，关闭青少年模式',
    note: '关闭成功后即可继续使用应用完整功能。',
  },
}

/**
 * Shared by the input limit, the closing condition and the row of dots. The row passes it to
 * Array.from by shorthand, so the constant's name matters there: renamed, it would no longer set
 * the array's length.
 */
const length = 4
/** The sheet waits so long before it goes, so that the last dot is seen. */
const restMs = 120

/** Gives four digits, or nothing when the user has closed it. */
export const showYouthModePasswordSheet = (
  page: Route,
  step: YouthModePasswordFlowStep,
): Promise<string | undefined> =>
  XDialog.showBottomSheet<string>({
    page,
    builder: (route) => <YouthModePasswordSheet route={route} prompt={prompts[step]} />,
  })

interface YouthModePasswordSheetProps {
  readonly route: Route
  readonly prompt: YouthModePasswordPromptConfig
}

/**
 * The digits are kept as a string, not a number, so a password such as 0123 keeps its leading
 * zero.
 */
function YouthModePasswordSheet({ route, prompt }: YouthModePasswordSheetProps) {
  const [digits, setDigits] = useState('')
  // Takes the whole new text, for adding and deleting alike. With 123 typed, pressing 4 gives
  // 1234, which fills the last dot and starts the closing delay. Deleting from an empty text
  // leaves it empty.
  const change = (next: string) => {
    // Once four digits are in, the sheet is about to close with them. Further presses, delete
    // included, are ignored so that the dots don't change and no second close is planned.
    if (digits.length === length) return
    setDigits(next)
    // Uses next because digits still holds the text from before this press.
    if (next.length === length) route.after(restMs, () => route.close(next))
  }
  return (
    <XBottomDialogSheet
      surfaceKey="youth_mode_password_sheet"
      headerPadding={{ left: 6, top: 16, right: 6 }}
      header={
        <div class={css.header}>
          <SheetTitle title={prompt.title} closeKey="youth_mode_password_sheet_close_button" />
        </div>
      }
    >
      <div class={css.body}>
        <p class={css.description}>{prompt.description}</p>
        <p class={css.note}>{prompt.note}</p>
        <YouthModePasswordIndicatorRow count={digits.length} />
        <YouthModePasswordKeyboard
          onDigit={(digit) => change(digits + digit)}
          onDelete={() => change(digits.slice(0, -1))}
        />
      </div>
    </XBottomDialogSheet>
  )
}

/**
 * Draws one mark per expected digit and fills those whose index is below the count: with 2 typed,
 * marks 0 and 1 are filled. The others get undefined, which leaves the attribute off, where false
 * would be written out as text. The label tells screen readers the count, not the digits.
 */
const YouthModePasswordIndicatorRow = ({ count }: { readonly count: number }) => (
  <div class={css.cells} role="img" aria-label={`已输入 ${count} 位`}>
    {Array.from({ length }, (_, at) => (
      <i key={at} data-filled={at < count || undefined} />
    ))}
  </div>
)

interface YouthModePasswordKeyboardProps {
  readonly onDigit: (digit: string) => void
  readonly onDelete: () => void
}

/**
 * Stateless: it reports a digit or a delete and leaves limits to the sheet. The string is spread
 * in display order, so 0 comes after 9 and the delete key follows last.
 */
const YouthModePasswordKeyboard = ({ onDigit, onDelete }: YouthModePasswordKeyboardProps) => (
  <div class={css.keyboard}>
    {[...'1234567890'].map((digit) => (
      <button
        type="button"
        key={digit}
        data-ink=""
        data-key={`youth_mode_key_${digit}`}
        onClick={() => onDigit(digit)}
      >
        {digit}
      </button>
    ))}
    <button type="button" data-ink="" data-key="youth_mode_key_delete" aria-label="删除" onClick={onDelete}>
      <LineIcon
        path="M9 5.5h10.5a1.5 1.5 0 0 1 1.5 1.5v10a1.5 1.5 0 0 1-1.5 1.5H9L3 12zM11.5 9.5l5 5M16.5 9.5l-5 5"
        size={26}
      />
    </button>
  </div>
)
