import css from './order_confirm_tips_card.module.css'

/** What the back end wants to be read before an order is placed. */
export function OrderConfirmTipsCard({ tips }: { readonly tips: readonly string[] }) {
  const texts = tips.map((tip) => tip.trim()).filter((tip) => tip !== '')
  if (texts.length === 0) return <div data-key="order_confirm_tips_empty" />
  return (
    <section class={css.card} aria-label="确认订单提示" data-key="order_confirm_tips_card">
      {texts.map((text, at) => (
        <p key={at} data-key={`order_confirm_tips_item_${at}`}>
          {text}
        </p>
      ))}
    </section>
  )
}
