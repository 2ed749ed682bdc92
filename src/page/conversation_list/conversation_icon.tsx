import { LineIcon } from '../common/icons/line_icon'

const drawings = {
  pin: 'M9 3.5h6M10 3.5v5.7c0 .8-.4 1.5-1 2L7 13v2h10v-2l-2-1.8a2.6 2.6 0 0 1-1-2V3.5M12 15v5.5',
  bell: 'M6 16.5V11a6 6 0 0 1 12 0v5.5M4 16.5h16M10 19.5a2.2 2.2 0 0 0 4 0',
  bellOff:
    'M6 16.5V11c0-.9.2-1.8.6-2.6M9 5.8A6 6 0 0 1 18 11v2.5M4 16.5h11.5M10 19.5a2.2 2.2 0 0 0 4 0M4 4l16 16',
  bin: 'M4.5 6.5h15M9.5 6.5v-2h5v2M6.5 6.5l.8 13h9.4l.8-13M10.2 10.5v5M13.8 10.5v5',
} as const

export type ConversationIconName = keyof typeof drawings

interface ConversationIconProps {
  readonly name: ConversationIconName
  readonly size: number
  readonly dataKey?: string
}

export const ConversationIcon = ({ name, ...look }: ConversationIconProps) => (
  <LineIcon path={drawings[name]} {...look} />
)
