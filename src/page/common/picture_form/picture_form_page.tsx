/*
 * Lays out a whole form page: a title bar, the caller's own fields, the picture picker and a
 * submit button at the foot. The state lives in `logic`; the page only reads it and calls
 * `addPictures` and `submit`. While `logic.isWorking` holds, the body is inert and the button
 * disabled, but the title bar lies outside both.
 */
import type { ComponentChildren } from 'preact'
import type { PictureFormLogic } from '../../../logic/common/pictures/picture_form_logic'
import { CommonAppBar } from '../bars/common_app_bar'
import { SubmitButton } from '../buttons/submit_button'
import { PicturePicker } from '../photos/uploaded_pictures'
import css from './picture_form_page.module.css'

/**
 * The keys are all put together from `name`: for `report`, the first picture's tile is
 * `report_image_tile_0` and the button is `report_submit_button`.
 */
interface PictureFormPageProps {
  readonly logic: PictureFormLogic<unknown>
  /** Begins the key of everything on it. */
  readonly name: 'feedback' | 'report'
  readonly title: string
  readonly submitText: string
  /** What stands above the pictures. */
  readonly children: ComponentChildren
}

/** A form that ends with pictures. */
export const PictureFormPage = ({ logic, name, title, submitText, children }: PictureFormPageProps) => (
  <main class={css.page} data-key={`${name}_page`}>
    <CommonAppBar title={<span data-key={`${name}_title`}>{title}</span>} />
    <div class={css.body} inert={logic.isWorking}>
      {children}
      <PicturePicker
        uploads={logic.pictures}
        keyPrefix={`${name}_image_tile_`}
        heroPrefix={`${name}_preview_`}
        previewKeyPrefix={`${name}_image_preview_`}
        removeKeyPrefix={`${name}_image_remove_`}
        addKey={`${name}_image_add_button`}
        onAdd={() => void logic.addPictures()}
      />
    </div>
    <footer class={css.bottom}>
      <SubmitButton
        text={submitText}
        isSubmitting={logic.submitting.isRunning}
        disabled={logic.isWorking}
        dataKey={`${name}_submit_button`}
        onSubmit={() => void logic.submit()}
      />
    </footer>
  </main>
)
