import type { ComponentChild } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import { isMap, type JsonMap } from '../../lib_base/util/record_reader'
import css from './outside_app.module.css'

export interface Shown {
  close(result?: unknown): void
  /** Settles when it is gone, with what it was closed with. */
  readonly closed: Promise<unknown>
}

/** How what isn't the app's own shows itself over the whole app. */
export interface OverApp {
  /** Undefined when there is nothing to show it over. */
  show(view: (shown: Shown) => ComponentChild, kind?: 'dialog' | 'sheet'): Shown | undefined
  openLink(url: string, title: string): void
}

/**
 * Sends the user to another app, which here is a labelled page of another origin. Gives its answer, or undefined
 * when the user came back without one.
 */
export async function openOutsideApp(
  over: OverApp,
  app: string,
  query: Readonly<Record<string, string>>,
): Promise<JsonMap | undefined> {
  const address = `/outside/${app}?${new URLSearchParams(query)}`
  const answer = await over.show((shown) => <OutsideApp address={address} shown={shown} />)?.closed
  return isMap(answer) ? answer : undefined
}

function OutsideApp({ address, shown }: { address: string; shown: Shown }) {
  const frame = useRef<HTMLIFrameElement>(null)
  useEffect(() => {
    const take = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow && isMap(data)) shown.close(data)
    }
    window.addEventListener('message', take)
    return () => window.removeEventListener('message', take)
  }, [shown])
  return (
    <OutsideFrame label="外部应用" dataKey="outside_app" onBack={() => shown.close()}>
      <iframe ref={frame} class={css.page} src={address} title="外部应用" />
    </OutsideFrame>
  )
}

interface OutsideFrameProps {
  readonly label: string
  readonly dataKey: string
  readonly onBack: () => void
  readonly children: ComponentChild
}

/** Around everything that stands in for somebody else's, so that nobody takes it for real. */
export const OutsideFrame = ({ label, dataKey, onBack, children }: OutsideFrameProps) => (
  <div class={css.app} data-key={dataKey}>
    <header class={css.bar}>
      <button type="button" data-key={`${dataKey}_back`} onClick={onBack}>
        ‹ 返回
      </button>
      <span>{label} · 本地模拟</span>
    </header>
    {children}
  </div>
)
