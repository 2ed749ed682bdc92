import type { CSSProperties } from 'preact'
import { useState } from 'preact/hooks'
import { asList, asMap, type JsonMap, readOptionalReal, readText } from '../../lib_base/util/record_reader'
import { drawables } from './drawables'
import css from './operator_page.module.css'

interface OperatorPageProps {
  readonly config: JsonMap
  readonly maskedNumber: string
  readonly onConfirm: () => Promise<void>
  readonly onAction: (action: string) => void
  readonly openLink: (url: string, title: string) => void
}

const pixels = (value: unknown): string | undefined => {
  const number = readOptionalReal(value)
  return number === undefined ? undefined : `${number}px`
}

/** The operator's sheet with the phone's own number. Its look and what stands on it come from the configuration. */
export function OperatorPage({ config, maskedNumber, onConfirm, onAction, openLink }: OperatorPageProps) {
  const [isConfirming, setConfirming] = useState(false)
  const size = (key: string) => pixels(config[key])
  const color = (key: string) => readText(config[key]) || undefined
  const confirm = async () => {
    setConfirming(true)
    await onConfirm()
  }
  const link = (text: string, url: string) => (
    <button
      type="button"
      style={{ color: color('privacyProtocolColor') }}
      onClick={() => openLink(readText(config[url]), readText(config[text]).replace(/[《》]/g, ''))}
    >
      {readText(config[text])}
    </button>
  )
  return (
    <div
      class={css.page}
      data-key="operator_page"
      style={{
        height: size('dialogHeight'),
        background: color('backgroundColor'),
        borderTopLeftRadius: size('dialogCornerRadius'),
        borderTopRightRadius: size('dialogCornerRadius'),
      }}
    >
      <strong
        class={css.number}
        style={{
          top: size('maskNumberTopYOffset'),
          color: color('maskNumberColor'),
          fontSize: size('maskNumberDpSize'),
        }}
      >
        {maskedNumber}
      </strong>
      <button
        type="button"
        class={css.confirm}
        data-key="operator_confirm"
        disabled={isConfirming}
        onClick={() => confirm()}
        style={{
          top: size('loginBtnTopYOffset'),
          left: size('loginBtnMarginLeft'),
          right: size('loginBtnMarginRight'),
          height: size('loginBtnHeight'),
          ...drawables[readText(config.loginBtnBackgroundRes)],
          color: color('loginBtnTextColor'),
          fontSize: size('loginBtnTextDpSize'),
          fontWeight: config.isLoginBtnBold === true ? 700 : 400,
        }}
      >
        {readText(config.loginBtnText)}
      </button>
      <p
        class={css.terms}
        style={{
          top: size('privacyTopYOffset'),
          color: color('privacyTextColor'),
          fontSize: size('privacyDpSize'),
        }}
      >
        {readText(config.privacyTextStart)}
        {link('protocolText', 'protocolLink')}
        {readText(config.privacyTextMiddle)}
        {link('protocol2Text', 'protocol2Link')}
      </p>
      {asList(config.widgets).map((widget) => (
        <CustomView key={readText(asMap(widget).viewId)} widget={asMap(widget)} onAction={onAction} />
      ))}
      <small class={css.label}>运营商认证 · 本地模拟</small>
    </div>
  )
}

function CustomView({ widget, onAction }: { widget: JsonMap; onAction: (action: string) => void }) {
  const size = (key: string) => pixels(widget[key])
  const isCentred = widget.centerHorizontal === true
  const style: CSSProperties = {
    top: size('top'),
    left: isCentred ? '50%' : size('left'),
    right: isCentred ? undefined : size('right'),
    width: size('width'),
    height: size('height'),
    transform: isCentred ? 'translateX(-50%)' : undefined,
    ...drawables[readText(widget.backgroundImgPath)],
    color: readText(widget.textColor) || undefined,
    fontSize: size('fontDp'),
    fontWeight: widget.isBold === true ? 700 : 400,
    justifyContent: widget.isGravityCenter === true ? 'center' : undefined,
  }
  const viewId = readText(widget.viewId)
  if (widget.clickable !== true) {
    return (
      <span class={css.view} data-key={`operator_${viewId}`} style={style}>
        {readText(widget.text)}
      </span>
    )
  }
  return (
    <button
      type="button"
      class={css.view}
      data-key={`operator_${viewId}`}
      style={style}
      onClick={() => onAction(readText(widget.action))}
    >
      {readText(widget.text)}
    </button>
  )
}
