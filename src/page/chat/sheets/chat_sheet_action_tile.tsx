import type { ComponentChild } from 'preact'
import { ChatIcon, type ChatIconName } from '../chat_icon'
import css from './chat_sheet.module.css'

interface ChatSheetActionTileProps {
  /** The name of an icon, or a view in its place. */
  readonly icon: ChatIconName | Exclude<ComponentChild, string>
  readonly title: string
  readonly subtitle: string
  readonly dataKey?: string
  readonly onTap: () => void
}

export const ChatSheetActionTile = ({ icon, ...props }: ChatSheetActionTileProps) => (
  <button type="button" class={css.tile} data-key={props.dataKey} data-ink="" onClick={() => props.onTap()}>
    <span class={css.tileIcon}>{typeof icon === 'string' ? <ChatIcon name={icon} size={21} /> : icon}</span>
    <span class={css.tileText}>
      <b>{props.title}</b>
      <span>{props.subtitle}</span>
    </span>
    <ChatIcon name="forward" size={18} />
  </button>
)
