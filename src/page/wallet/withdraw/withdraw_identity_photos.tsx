import type { Route } from '../../../lib_base/routers/route'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import type { IdentitySide, WithdrawAccountForm } from '../../../logic/wallet/withdraw_account_form'
import { LineIcon } from '../../common/icons/line_icon'
import css from './withdraw_identity_photos.module.css'

const cameraPath =
  'M4.5 7.5h3L9 5h6l1.5 2.5h3A1.5 1.5 0 0 1 21 9v9a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 18V9a1.5 1.5 0 0 1 1.5-1.5ZM12 9.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7Z'
const sides: Readonly<Record<IdentitySide, string>> = {
  front: '上传身份证正面照片',
  back: '上传身份证反面照片',
}

interface Props {
  readonly form: WithdrawAccountForm
  readonly page: Route
}

/** Both sides of the identity card. */
export const WithdrawIdentityPhotos = ({ form, page }: Props) => (
  <div class={css.photos}>
    {(Object.keys(sides) as IdentitySide[]).map((side) => {
      const image = form.images[side]
      const key = `withdraw_id_card_${side}_picker`
      return (
        <button
          key={side}
          type="button"
          class={css.photo}
          data-filled={image !== undefined}
          data-ink=""
          data-key={key}
          onClick={() => void form.pickImage(side, page)}
        >
          {image ? (
            <SourceImage source={{ kind: 'file', path: image.path }} width="100%" height="100%" fit="cover" />
          ) : (
            <LineIcon path={cameraPath} size={26} />
          )}
          <span data-key={image && `${key}_caption`}>{sides[side]}</span>
        </button>
      )
    })}
  </div>
)
