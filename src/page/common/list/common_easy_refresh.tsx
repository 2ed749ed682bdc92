import { EasyRefresh, type EasyRefreshProps } from '../../../lib_base/widgets/refresh/easy_refresh'

export interface CommonEasyRefreshProps extends EasyRefreshProps {
  readonly loadFailedText?: string
}

/** The pull-to-refresh and load-more wrapper of every paged list. */
export const CommonEasyRefresh = ({ loadFailedText = '', ...props }: CommonEasyRefreshProps) => (
  <EasyRefresh
    {...props}
    footerTexts={{
      dragText: '上拉加载',
      failedText: loadFailedText.trim() || '加载失败，请稍后重试',
      ...props.footerTexts,
    }}
  />
)
