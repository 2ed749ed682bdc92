/*
 * Offers one sample that puts a draggable button over the app, or takes it away if it is already
 * there.
 */
import type { SampleGroup } from '../../comm/sample'
import { appNavigator } from '../../routers/navigator'
import { AppToast } from '../basic/app_toast'
import { DraggableFloatWidget } from './draggable_float_widget'
import { draggableFloatDefaults } from './float_bounds'

/**
 * The spread comes first so that the values after it override the defaults.
 */
const config = { ...draggableFloatDefaults, initFromTop: true, initVerticalOffset: 463, marginBottom: 96 }

/**
 * Set only while the float is shown, so it also serves as the toggle's state; it must be cleared
 * after removal, or the next toggle would remove again instead of inserting.
 */
let remove: (() => void) | undefined

function toggle() {
  if (remove) {
    remove()
    remove = undefined
    return
  }
  remove = appNavigator.overlays.insert(() => (
    <DraggableFloatWidget width={106} height={36} config={config}>
      <button
        type="button"
        data-ink=""
        data-key="floating_sample"
        style={{
          width: '100%',
          height: '100%',
          borderRadius: '18px',
          background: '#23c562',
          color: '#ffffff',
        }}
        onClick={() => AppToast.show('点按了浮窗')}
      >
        拖动我
      </button>
    </DraggableFloatWidget>
  ))
}

export const samples: SampleGroup = {
  title: '浮窗',
  samples: [{ name: '显示或收起浮窗', open: toggle }],
}
