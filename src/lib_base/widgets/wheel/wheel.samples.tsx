/*
 * Shows the wheel in two live samples: a single column of reasons, and two columns where the left
 * choice decides how long the right list is. Each sample keeps the chosen index in its own state
 * and passes it back as `selected`, so a turn goes through `onTurn` into the state and down to the
 * wheel again.
 */
import { useState } from 'preact/hooks'
import type { SampleGroup } from '../../comm/sample'
import { Wheel, Wheels } from './wheel'

const reasons = [
  '不想下单了',
  '不小心按到了',
  '修改订单信息后重新下单',
  '陪玩师没有回复',
  '陪玩师目前没空接单',
]
const reach = [5, 10, 20, 50]

function Bonus() {
  const [orders, setOrders] = useState(1)
  const [gift, setGift] = useState(0)
  // Grows with the left index: index 1 (满 10) gives [1, 2], index 3 gives [1, 2, 3, 4].
  const gifts = Array.from({ length: orders + 1 }, (_, index) => index + 1)
  return (
    <Wheels>
      <Wheel
        items={reach}
        selected={orders}
        labelOf={(count) => `满 ${count}`}
        label="满几单"
        rowHeight={56}
        height={224}
        onTurn={(index) => {
          setOrders(index)
          // The new list can be shorter than the old gift index, so the right wheel goes back to
          // its first row.
          setGift(0)
        }}
      />
      <Wheel
        items={gifts}
        selected={gift}
        labelOf={(count) => `赠 ${count}`}
        label="赠几单"
        rowHeight={56}
        height={224}
        onTurn={setGift}
        dataKey="sample_gift_wheel"
      />
    </Wheels>
  )
}

function Reasons() {
  const [chosen, choose] = useState(1)
  return (
    <>
      <Wheels>
        <Wheel items={reasons} selected={chosen} height={220} onTurn={choose} dataKey="sample_reason_wheel" />
      </Wheels>
      <p data-key="sample_reason">{reasons[chosen]}</p>
    </>
  )
}

export const samples: SampleGroup = {
  title: '滚轮',
  samples: [
    { name: '理由', view: () => <Reasons /> },
    { name: '两列，右列跟着左列变', view: () => <Bonus /> },
  ],
}
