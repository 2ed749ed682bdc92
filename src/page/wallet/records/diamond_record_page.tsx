import { definePage } from '../../../lib_base/routers/page_entry'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { DiamondRecordLogic } from '../../../logic/wallet/diamond_record_logic'
import type { DiamondTxnRecordItem } from '../../../model/wallet/diamond_record_models'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { PagedMonthList } from '../../common/list/paged_month_list'
import { MoneyRecordRow } from './money_record_row'
import css from './record_page.module.css'

export const diamondRecordPage = definePage({
  create: () => new DiamondRecordLogic(),
  view: ({ logic }) => (
    <main class={css.page} data-key="diamond_record_page">
      <CommonAppBar title="钻石—收支记录" />
      <div class={css.body}>
        <PagedMonthList
          list={logic.records}
          emptyMessage="暂无收支记录"
          canRefresh
          dataKey="diamond_record_easy_refresh"
          keyPrefix="diamond_record"
          cardKey="diamond_record_group"
          itemHeight={77}
          render={(record) => <DiamondRecordItem record={record} />}
        />
      </div>
    </main>
  ),
})

function DiamondRecordItem({ record }: { readonly record: DiamondTxnRecordItem }) {
  const { id, isIncome } = record
  const kind = isIncome ? 'income' : 'expense'
  return (
    <MoneyRecordRow
      dataKey={`diamond_record_item_${id}`}
      icon={
        <LoadAssetImage
          url={`assets/wallet/diamond_record_${kind}_icon.png`}
          width={34}
          height={34}
          dataKey={`diamond_record_icon_${id}_${kind}`}
        />
      }
      title={record.recordTypeText}
      time={record.occurredAt}
      amount={record.displayAmount}
      color={isIncome ? '#23c562' : '#ff1843'}
    />
  )
}
