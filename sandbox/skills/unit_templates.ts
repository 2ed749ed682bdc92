/** What a price can be for. */
export const unitTemplates = (
  [
    ['round', '局'],
    ['hour', '小时'],
    ['half-hour', '半小时'],
    ['session', '场'],
    ['song', '首'],
    ['time', '次'],
  ] as const
).map(([id, name], at) => ({ id, name, code: id.toUpperCase().replace('-', '_'), sort: at + 1 }))

/** A skill is sold by its own unit, or by the hour. */
export const unitsFor = (unit = '') => unitTemplates.filter(({ name }) => name === unit || name === '小时')
