import type { MemberLevelGroup } from '../../model/member/member_level_models'
import css from './member_level_table.module.css'

/** Every level, with what it takes. */
export const MemberLevelTable = ({ groups }: { readonly groups: readonly MemberLevelGroup[] }) => (
  <table class={css.table} data-key="member_level_table">
    <thead>
      <tr>
        <th scope="col">会员类型</th>
        <th scope="col">VIP等级</th>
        <th scope="col">积分</th>
      </tr>
    </thead>
    {groups.map(({ memberType, items }, group) => (
      <tbody key={group}>
        {items.map(({ levelName, pointRangeText, status }, at) => (
          <tr key={at}>
            {at === 0 && (
              <th scope="rowgroup" rowSpan={items.length}>
                <span>{memberType}</span>
              </th>
            )}
            <td data-current={status === 'current' || undefined}>
              <span>{levelName}</span>
            </td>
            <td data-current={status === 'current' || undefined}>
              <span>{pointRangeText}</span>
            </td>
          </tr>
        ))}
      </tbody>
    ))}
  </table>
)
