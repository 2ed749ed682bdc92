import { Spinner } from '../basic/spinner'

export const BusyIllustration = () => (
  <div data-key="state_busy_lottie">
    <Spinner size={48} stroke={3} />
  </div>
)
