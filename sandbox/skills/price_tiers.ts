/** What a companion can ask for a unit: the prices are the platform's, in diamonds. */
export const priceTiers = [6, 9, 12, 15, 19, 25, 29, 39, 49, 59, 69, 79, 99, 129].map((diamonds) => ({
  id: `tier-${diamonds}`,
  diamonds,
  /** What new companions mostly take. */
  isDefault: diamonds === 19,
}))

/** What can be taken off a buyer's first order. */
export const firstOrderDiscounts = [10, 20, 30, 40, 50]

/** Who orders so many units can get so many more. */
export const reachCounts = [3, 4, 5, 6, 7]
export const giftCounts = [1, 2, 3, 4, 5]
export const MAX_BONUS_RULES = 3
