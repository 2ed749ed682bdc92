/*
 * Lists samples of the basic widgets: an entry either does something through open, as the messages
 * do, or draws something through view, as the buttons and pictures do. The buttons that work share
 * one action, which shows a message, so pressing them tries AppToast as well.
 */
import type { ComponentChild } from 'preact'
import type { SampleGroup } from '../../comm/sample'
import { AppToast } from './app_toast'
import { LoadImage } from './load_image'
import { XButton } from './x_button'

/**
 * Two quick presses show one message, as the gate drops what comes while the first is up.
 */
const pressed = () => AppToast.show('点按了按钮')

const Column = ({ children }: { children: ComponentChild }) => (
  <div style={{ display: 'grid', gap: '10px' }}>{children}</div>
)

const star = (
  <svg width="18" height="18" viewBox="0 0 24 24" aria-hidden="true">
    <path d="M12 2l3 7 7 .6-5.3 4.8 1.6 7.200L12 17.8 5.7 21.6l1.6-7.200L2 9.600 9 9z" fill="currentColor" />
  </svg>
)

export const samples: SampleGroup = {
  title: '基础',
  samples: [
    { name: '消息', open: () => AppToast.show('保存成功') },
    {
      name: '很长的消息',
      // With 220 ms each for sliding in and out, the bar is gone 4440 ms after it appears.
      open: () =>
        AppToast.show(
          '当前网络不稳定，消息可能无法及时送达，请检查网络设置后再试一次，或者稍后重新打开应用',
          {
            durationMs: 4000,
          },
        ),
    },
    { name: '底部消息', open: () => AppToast.show('已复制', { position: 'bottom' }) },
    {
      name: '按钮',
      // XButton works only with an onPressed, so the custom one without it is drawn disabled. The
      // loading one has an action and is disabled all the same.
      view: () => (
        <Column>
          <XButton variant="primaryGradient" text="立即下单" onPressed={pressed} />
          <XButton variant="primaryGradient" text="带图标" icon={star} showShadow onPressed={pressed} />
          <XButton variant="primaryGradient" text="提交中" loading onPressed={pressed} />
          <XButton variant="primaryGradient" text="不可用" disabled onPressed={pressed} />
          <XButton variant="dialogSecondary" text="取消" onPressed={pressed} />
          <XButton variant="plainDisabled" text="已结束" />
          <XButton variant="custom" text="自定义" onPressed={pressed} />
          <XButton variant="custom" text="自定义，不可用" />
          <XButton
            variant="custom"
            text="描边"
            backgroundColor="transparent"
            border="1px solid #23c562"
            borderRadius={24}
            textStyle={{ color: '#23c562' }}
            onPressed={pressed}
          />
        </Column>
      ),
    },
    {
      name: '图片',
      // The first address is an asset path; the second is a full web address, so it loads as a
      // network picture, and its error text takes a box of the same size.
      view: () => (
        <div style={{ display: 'flex', gap: '10px' }}>
          <LoadImage url="assets/startup/app_icon_clean.svg" width={72} height={72} borderRadius={12} />
          <LoadImage
            url={`${location.origin}/missing.png`}
            width={72}
            height={72}
            errorBuilder={() => '无图'}
          />
        </div>
      ),
    },
  ],
}
