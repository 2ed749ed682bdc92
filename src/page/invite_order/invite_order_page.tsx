/*
 * Draws the form on which a player puts an order together, and owns the publish logic that the
 * confirm and coupon pages borrow. A tap on a field calls its function in `invite_choices`, which
 * opens a sheet and writes the answer to the draft; the form reads its values from that draft. The
 * publish bar at the end calls `logic.goOn()`, unless the config forbids publishing or a request
 * is still running.
 */
import type { ComponentChild } from 'preact'
import { definePage } from '../../lib_base/routers/page_entry'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { useUnsaved } from '../../lib_base/widgets/text_field/use_unsaved'
import { InviteOrderPublishLogic } from '../../logic/invite_order/invite_order_publish_logic'
import { InviteOrderPublishTips } from '../../model/invite_order/invite_order_publish_tips_models'
import { InviteOrderRouteArgs } from '../../model/invite_order/invite_order_route_args'
import { inviteGenderLabels } from '../../model/invite_order/invite_order_texts'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { ExplainButton } from '../common/buttons/explain_button'
import { chevronPath, LineIcon } from '../common/icons/line_icon'
import { QuantityStepper } from '../common/quantity/quantity_stepper'
import { chooseGender, choosePrice, chooseSkill, writeRemark } from './invite_choices'
import css from './invite_order_page.module.css'
import page from './invite_page.module.css'
import { MarqueeText } from './marquee_text'
import { PublisherAvatar } from './publisher_avatar'

export const inviteOrderPage = definePage({
  // Offers the logic to other pages under a tag made from this route. The later pages carry the
  // tag as `publishTag` in their args and pass it to `InviteOrderPublishLogic.borrow`; if the two
  // tags differed, those pages would find no publisher.
  share: (route) => ({ as: InviteOrderPublishLogic, tag: InviteOrderPublishLogic.tagOf(route) }),
  create: (route) => new InviteOrderPublishLogic(InviteOrderRouteArgs.fromRaw(route.args), route),
  view: InviteOrderPage,
})

interface Props {
  readonly logic: InviteOrderPublishLogic
}

/**
 * The explain button sits in the app bar, outside the state view, so it can be tapped while the
 * form config is still loading or has failed to load. `showPublishTips` has its own texts for that
 * case.
 */
function InviteOrderPage({ logic }: Props) {
  return (
    <main class={page.page} data-key="invite_order_page">
      <CommonAppBar
        title={<span data-key="invite_order_page_title">发约单</span>}
        actions={
          <ExplainButton dataKey="invite_order_explain_button" onTap={() => void showPublishTips(logic)} />
        }
      />
      <div class={page.body}>
        {getPageStateView(
          logic,
          () => (
            <Form logic={logic} />
          ),
          {
            errorActionLabel: '重新加载',
            // Only the form config is fetched again, as the form can't be drawn without a
            // successful load.
            errorOnPressed: () => void logic.loadFormConfig(),
          },
        )}
      </div>
    </main>
  )
}

function Form({ logic }: Props) {
  // An empty skill summary or an unset gender gives a falsy value, for which `Field` shows its
  // placeholder. The remark is trimmed for display only, while `useUnsaved` gets it as it stands
  // in the draft. That hook is called within the markup, so the button around it must not become
  // conditional: hooks have to run in the same order at each render.
  const { draft, skillSelectionSummary: skill } = logic
  return (
    <div class={page.scroll}>
      <header class={css.intro}>
        <PublisherAvatar url={logic.avatarUrl} size={52} dataKey="invite_order_intro_avatar" />
        <h2>想找什么样的陪玩师呢？</h2>
      </header>
      <Field
        placeholder="选择你感兴趣的技能"
        value={skill && <MarqueeText text={skill} dataKey="invite_order_skill_marquee" />}
        hasChevron
        dataKey="invite_order_skill_entry"
        onTap={() => void chooseSkill(logic)}
      />
      <Field
        placeholder="你希望陪玩师是小姐姐还是小哥哥呢？"
        value={draft.gender && inviteGenderLabels[draft.gender]}
        hasChevron
        dataKey="invite_order_gender_entry"
        onTap={() => void chooseGender(logic)}
      />
      <Field
        placeholder="你希望陪玩师收费是多少？"
        value={draft.priceOption?.priceText}
        dataKey="invite_order_price_entry"
        onTap={() => void choosePrice(logic)}
      />
      <div class={css.field}>
        <span class={css.value}>下单数量</span>
        <QuantityStepper
          quantity={draft.quantity}
          max={logic.ruleConfig.maxQuantity}
          keyPrefix="invite_order_quantity"
          keyNames={['decrease', 'text', 'increase']}
          onChange={(quantity) => logic.changeQuantity(quantity)}
        />
      </div>
      <button
        type="button"
        class={css.field}
        data-ink=""
        data-key="invite_order_remark_entry"
        onClick={() => void writeRemark(logic)}
      >
        <span>备注（选填）：</span>
        <span class={`${css.value} ${css.remark}`} data-unsaved={useUnsaved(draft.remark)}>
          {draft.remark.trim()}
        </span>
      </button>
      <PublishBar logic={logic} />
    </div>
  )
}

interface FieldProps {
  readonly placeholder: string
  /**
   * Text or a whole element, such as the running skill text. Anything falsy, an empty string
   * included, counts as not chosen yet.
   */
  readonly value?: ComponentChild
  readonly hasChevron?: boolean
  readonly dataKey: string
  readonly onTap: () => void
}

/**
 * The value decides both the text and its style, so a placeholder never looks like an answer.
 * `onTap` is wrapped so that the click event isn't passed on to it.
 */
const Field = ({ placeholder, value, hasChevron, dataKey, onTap }: FieldProps) => (
  <button type="button" class={css.field} data-ink="" data-key={dataKey} onClick={() => onTap()}>
    <span class={value ? css.value : css.placeholder}>{value || placeholder}</span>
    {hasChevron && <LineIcon path={chevronPath} size={18} />}
  </button>
)

function PublishBar({ logic }: Props) {
  // `submitting` wins over `previewLoading` for the button's text, and either of them disables it,
  // so a second tap can't start another run.
  const { formConfig, submitting, previewLoading } = logic
  // Only an explicit `false` blocks publishing; a missing config or a missing flag counts as
  // allowed. Hence a blocked form surely has a config, and the markup below can read
  // `formConfig.blockReason` without another check.
  const isAllowed = formConfig?.publishAllowed !== false
  return (
    <footer class={css.publish}>
      {!isAllowed && formConfig.blockReason && <p>{formConfig.blockReason}</p>}
      <XButton
        variant="primaryGradient"
        width="100%"
        text={submitting ? '发布中...' : previewLoading ? '校验中...' : '我要约单'}
        disabled={submitting || previewLoading || !isAllowed}
        dataKey="invite_order_publish_button"
        onPressed={() => void logic.goOn()}
      />
    </footer>
  )
}

/**
 * Parsed from an empty object, so all its texts are the model's own defaults. Made once, when the
 * module loads.
 */
const usualTips = InviteOrderPublishTips.fromJson({})

/**
 * Reads the config at the time of the tap: tips that came with it go first, and the usual ones
 * stand in when there is no config or it has no tips.
 */
function showPublishTips({ formConfig }: InviteOrderPublishLogic) {
  const { title, description, confirmText, items } = formConfig?.publishTips ?? usualTips
  return XDialog.showAlert({
    title,
    message: description,
    confirmText,
    content: (
      <ul class={css.tips} data-key="invite_order_tips_dialog_content">
        {items.map((item) => (
          <li key={item}>{item}</li>
        ))}
      </ul>
    ),
  })
}
