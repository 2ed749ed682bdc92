/*
 * Frames content that is written and then saved: a bottom sheet whose header holds the title and a
 * save button. The caller supplies the content and the button's behaviour, and this component
 * gives both their common look.
 */
import type { ComponentChild } from 'preact'
import { XButton, type XButtonProps } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import css from './save_sheet.module.css'

interface SaveSheetProps {
  readonly surfaceKey: string
  readonly title: string
  readonly titleKey: string
  /** The button beside the title. */
  readonly save: Omit<XButtonProps, 'variant'>
  readonly children: ComponentChild
}

/** A sheet in which something is written and then saved. */
export const SaveSheet = ({ surfaceKey, title, titleKey, save, children }: SaveSheetProps) => (
  <XBottomDialogSheet
    surfaceKey={surfaceKey}
    borderRadius="20px 20px 0 0"
    headerPadding={{ left: 15, top: 24, right: 15 }}
    header={
      <div class={css.header}>
        <h2 data-key={titleKey}>{title}</h2>
        <XButton
          variant="custom"
          backgroundColor="#23c562"
          disabledBackgroundColor="#23c562"
          textStyle={{ color: '#ffffff', fontSize: '12px' }}
          height={34}
          borderRadius={17}
          {...save}
        />
      </div>
    }
  >
    {children}
  </XBottomDialogSheet>
)
