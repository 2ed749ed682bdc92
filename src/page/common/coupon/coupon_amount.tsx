import { useLayoutEffect, useRef } from 'preact/hooks'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import css from './coupon_amount.module.css'

interface CouponAmountProps {
  /** "-30" */
  readonly text: string
  readonly iconAsset?: string
  /** The class of the box around the amount: its width, and the point to which the amount shrinks. */
  readonly class?: string
}

/** What a coupon takes off. It gets smaller where it has no room. */
export function CouponAmount(props: CouponAmountProps) {
  const { text, iconAsset = 'assets/wallet/diamond_icon.png' } = props
  const pair = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    const { current } = pair
    if (!current?.parentElement) return
    const scale = Math.min(1, current.parentElement.clientWidth / current.offsetWidth)
    current.style.transform = `scale(${scale})`
  }, [text])
  return (
    <span class={props.class}>
      <span ref={pair} class={css.pair}>
        {text}
        <LoadAssetImage url={iconAsset} width={16} height={16} />
      </span>
    </span>
  )
}
