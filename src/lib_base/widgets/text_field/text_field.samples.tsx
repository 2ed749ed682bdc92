/*
 * Shows `XTextField` with one line and with several, and with the options that go with each:
 * filters, limits, counters and enter keys. The controllers are created once for the module,
 * outside the views, so a text typed into a sample outlives a redraw of it.
 */
import type { SampleGroup } from '../../comm/sample'
import { TextController } from '../../controller/text_controller'
import { digitsOf } from '../../util/characters'
import css from './text_field.samples.module.css'
import { XTextField } from './x_text_field'

/**
 * The length has to match the number of names; the type can't tell that, hence the `!` where they
 * are used.
 */
const [name, price, idCard, comment, introduction, review] = Array.from(
  { length: 6 },
  () => new TextController(),
)
const disabled = new TextController('对方已将你拉黑')

/**
 * Drops all but digits and x, so "11-22x" becomes "1122x". An x is accepted only at the end:
 * "12x3" is refused by giving back the text before, "12x". The number of digits isn't checked, so
 * "1x" passes as well.
 */
const idCardNumber = (text: string, before: string) => {
  const number = text.replace(/[^\dx]/gi, '')
  return /x./i.test(number) ? before : number
}

export const samples: SampleGroup = {
  title: '输入框',
  samples: [
    {
      name: '一行',
      // Enter moves from the first field to the second and on to the third, where "done" takes the
      // focus away instead. The disabled field is no stop on that way, since only enabled ones are
      // looked up.
      view: () => (
        <div class={css.column}>
          <XTextField
            controller={name!}
            class={css.box}
            placeholder="昵称，最多12个字"
            maxLength={12}
            counterKey="sample_name_counter"
            enterKeyHint="next"
            dataKey="sample_name"
          />
          <XTextField
            controller={price!}
            class={css.box}
            placeholder="价格，只收数字"
            inputMode="numeric"
            filter={digitsOf}
            maxLength={6}
            enterKeyHint="next"
            dataKey="sample_price"
          />
          <XTextField
            controller={idCard!}
            class={css.box}
            placeholder="身份证号"
            filter={idCardNumber}
            maxLength={18}
            enterKeyHint="done"
            dataKey="sample_id_card"
          />
          <XTextField controller={disabled} class={css.box} disabled dataKey="sample_disabled" />
        </div>
      ),
    },
    {
      name: '多行',
      // These have neither a hint nor `onSubmit`, so enter starts a new line. With "fill" the
      // height has to come from outside, which is why that field has a second class.
      view: () => (
        <div class={css.column}>
          <XTextField
            controller={comment!}
            class={css.box}
            lines={[1, 4]}
            placeholder="随文字长高，最多四行"
            maxLength={140}
            dataKey="sample_comment"
          />
          <XTextField
            controller={review!}
            class={css.box}
            lines={3}
            placeholder="总是三行"
            maxLength={140}
            counterKey="sample_review_counter"
            dataKey="sample_review"
          />
          <XTextField
            controller={introduction!}
            class={`${css.box} ${css.high}`}
            lines="fill"
            placeholder="占满给它的高度"
            maxLength={250}
            counterKey="sample_introduction_counter"
            dataKey="sample_introduction"
          />
        </div>
      ),
    },
  ],
}
