/*
 * Shows the emoji field, the emoji keyboard and the rich text. Three fields and the keyboard work
 * on one controller, so an emoji tapped on the keyboard goes into the text that the fields share,
 * and the paragraph below them prints that text as the controller holds it.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { AppEmojiTextEditingController } from '../../../logic/common/app_emoji_text_editing_controller'
import { AppEmojiPanel } from './app_emoji_panel'
import { AppEmojiRichText } from './app_emoji_rich_text'
import { AppEmojiTextField } from './app_emoji_text_field'

/**
 * Made once for the module, so the typed text outlives the composer when the sample is left and
 * opened again.
 */
const controller = new AppEmojiTextEditingController()

const box = { padding: '8px 12px', marginBottom: '12px', borderRadius: '10px', background: '#f5f6f8' }

const Composer = () => (
  <div>
    <div style={box}>
      <AppEmojiTextField
        controller={controller}
        lines={[1, 4]}
        placeholder="说点什么…"
        maxLength={50}
        dataKey="emoji_sample_field"
      />
    </div>
    <div style={box}>
      <AppEmojiTextField controller={controller} placeholder="只有一行" dataKey="emoji_sample_line" />
    </div>
    <div style={box}>
      <AppEmojiTextField controller={controller} placeholder="不可用" disabled />
    </div>
    <p data-key="emoji_sample_text" style={{ marginBottom: '12px' }}>
      {controller.text || '（空）'}
    </p>
    <div style={{ height: '220px' }}>
      <AppEmojiPanel
        onEmoji={(entry) => controller.insertEmoji(entry)}
        onDelete={() => controller.deleteBeforeSelection()}
      />
    </div>
  </div>
)

export const samples: SampleGroup = {
  title: '表情',
  samples: [
    { name: '输入和表情键盘', view: () => <Composer /> },
    {
      name: '文字里的表情',
      // The text has tokens side by side and tokens right before a comma, which the rich text
      // keeps on the line of the picture.
      view: () => (
        <AppEmojiRichText
          text="今晚八点开黑[奋斗]，一起来吗[疑问][OK] 带上好心情[太阳]，不见不散！[再见]"
          style={{ fontSize: '15px', lineHeight: '24px' }}
          maxLines={2}
        />
      ),
    },
  ],
}
