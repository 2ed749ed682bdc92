/*
 * Draws the two kinds of control a live room form is built from: a cover button, and a line that
 * is either typed into or tapped. They keep no state of their own. What they show comes in as
 * props, taps go back out through `onTap`, and typed text goes through the `TextController` handed
 * in.
 */
import type { TextController } from '../../../lib_base/controller/text_controller'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { chevronPath, LineIcon } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './my_live_room_form.module.css'

const cameraPath =
  'M8.5 6.5 9.7 4.5h4.6l1.2 2H18a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3v-7a3 3 0 0 1 3-3ZM12 9.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7Z'

interface MyLiveRoomCoverPickerProps {
  readonly coverUrl: string
  readonly uploading: boolean
  readonly onTap: () => void
  readonly dataKey?: string
}

/**
 * A cover URL of only blanks counts as no cover, for the spoken label as well as for the picture.
 * During an upload the button is disabled, so no second tap gets through while the spinner shows.
 */
export const MyLiveRoomCoverPicker = ({
  coverUrl,
  uploading,
  onTap,
  dataKey = 'my_live_room_cover_picker',
}: MyLiveRoomCoverPickerProps) => (
  <button
    type="button"
    class={css.cover}
    aria-label={coverUrl.trim() === '' ? '上传房间封面' : '更换房间封面'}
    data-key={dataKey}
    disabled={uploading}
    onClick={() => onTap()}
  >
    {coverUrl.trim() === '' ? (
      <LineIcon path={cameraPath} size={30} />
    ) : (
      <HomeNetworkImage url={coverUrl.trim()} width={106} height={106} placeholderStyle="voice" />
    )}
    {uploading && (
      <span class={css.uploading}>
        <Spinner />
      </span>
    )}
  </button>
)

interface MyLiveRoomFormRowProps {
  /**
   * Also goes into the `data-key`s, so rewording a label renames them: `房间名称` gives
   * `my_live_room_房间名称_row` and, for a text field, `my_live_room_房间名称_input`.
   */
  readonly label: string
  readonly placeholder: string
  /** Makes the row a text field, of `maxLength` characters at most. */
  readonly controller?: TextController
  readonly maxLength?: number
  readonly value?: string
  readonly onTap?: () => void
}

/** A line of a form: written in place, or chosen elsewhere after a tap. */
export function MyLiveRoomFormRow(props: MyLiveRoomFormRowProps) {
  const { label, placeholder, controller, onTap } = props
  const name = `my_live_room_${label}`
  // The controller alone decides the kind of row. With one, `value` and `onTap` are ignored;
  // without one, `maxLength` is.
  if (!controller) {
    return (
      <button type="button" class={css.row} data-key={`${name}_row`} onClick={() => onTap?.()}>
        <RowContent {...props} />
      </button>
    )
  }
  return (
    <div class={css.row} data-key={`${name}_row`}>
      {label}
      <XTextField
        controller={controller}
        class={css.field}
        label={label}
        placeholder={placeholder}
        maxLength={props.maxLength}
        enterKeyHint="done"
        dataKey={`${name}_input`}
      />
    </div>
  )
}

type RowContentProps = Pick<MyLiveRoomFormRowProps, 'label' | 'value' | 'placeholder'>

/**
 * A blank value gives way to the placeholder. `|| undefined` leaves `data-empty` off a filled row;
 * a plain `false` would be written out as the text "false", and a style that asks just for the
 * attribute would still match.
 */
const RowContent = ({ label, value = '', placeholder }: RowContentProps) => (
  <>
    {label}
    <span class={css.value} data-empty={value.trim() === '' || undefined}>
      {value.trim() || placeholder}
    </span>
    <LineIcon path={chevronPath} size={16} />
  </>
)
