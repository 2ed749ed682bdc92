/*
 * Checks what the wallet works out for itself when the back end leaves it unsaid: price texts,
 * badges and the amount that may still be bought today.
 */
import { expect, test } from 'vitest'
import { DiamondRechargeProductItem, DiamondWalletPageResp } from './diamond_wallet_models'

const product = (json: object) => DiamondRechargeProductItem.fromJson(json)

test('a tier’s price and badge come from its figures when nobody wrote them', () => {
  const priceOf = (priceFen: unknown) => product({ priceFen }).priceYuanText
  // Whole yuan lose their decimals, others keep two. The text '12.5' isn't a whole number of fen,
  // so it reads as 0.
  expect([600, 650, 1, 1990, 0, '12.5'].map(priceOf)).toEqual(['6', '6.50', '0.01', '19.90', '0', '0'])
  expect(product({ giftDiamondAmount: 100 }).tagText).toBe('多送100钻')
  expect(product({ giftDiamondAmount: 100, isFirstRechargeOffer: '1' }).tagText).toBe('首充优惠')
  expect(product({ tagText: ' 热卖 ', isFirstRechargeOffer: true }).tagText).toBe('热卖')
  const payTypes = ['ALIPAY_APP', 'CASH', null, 'wechatapp']
  expect(product({ payTypes }).payTypes).toEqual(['alipayApp', 'wechatApp'])
})

test('today’s limit counts gifts, and what is left is worked out when it isn’t said', () => {
  const limitOf = (rechargeLimit?: object) => DiamondWalletPageResp.fromJson({ rechargeLimit }).rechargeLimit
  expect(limitOf()).toMatchObject({ enabled: true, remainingDiamond: 5000 })
  expect(limitOf({ dailyLimitDiamond: 3000, todayRechargedDiamond: 3500 }).remainingDiamond).toBe(0)
  const tier = product({ diamondAmount: 600, giftDiamondAmount: 1 })
  const exceeds = (remainingDiamond: number, enabled = true) =>
    limitOf({ remainingDiamond, enabled }).exceeds(tier)
  // The tier comes to 601 with its gift: 600 left is too little, 601 is just enough, and a
  // disabled limit stops nothing.
  expect([exceeds(600), exceeds(601), exceeds(0, false)]).toEqual([true, false, false])
})
