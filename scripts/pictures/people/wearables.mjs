/*
 * Holds SVG for things worn on the head, in the same coordinates as the face in `figure`. Each
 * function returns its strings under layer names; `figure` collects one layer at a time, so the
 * key decides what covers the thing. Those that follow the outfit take the second of the look's
 * colours.
 */
import { darker, lighter } from '../svg.mjs'

/** Things to wear: `behind` the head, on the `face`, or in `front` of the hair. */
export const wearables = {
  // The cups begin 102 from the middle, outside the face's half-width of about 96, and so cover
  // the ears.
  headset({ colours: [, second] }) {
    return {
      front: `<path d="M-122 10C-134 -100 -76 -172 0 -172S134 -100 122 10" fill="none" stroke="#2c2940" stroke-width="20" stroke-linecap="round"/><path d="M-122 0C-130 -98 -74 -170 0 -170S130 -98 122 0" fill="none" stroke="${lighter(second, 0.2)}" stroke-width="6" stroke-linecap="round"/>
<g fill="#2c2940"><rect x="-146" y="-26" width="44" height="88" rx="22"/><rect x="102" y="-26" width="44" height="88" rx="22"/></g><g fill="${second}"><rect x="-141" y="-6" width="12" height="48" rx="6"/><rect x="129" y="-6" width="12" height="48" rx="6"/></g>`,
    }
  },
  catset(look) {
    const [, second] = look.colours
    // Cat ears are joined before the headset, so its band lies over their base. `side` mirrors the
    // points: x 44 to 104 on the right, -44 to -104 on the left.
    const ear = (side) =>
      `<path d="M${side * 44} -160L${side * 84} -222Q${side * 92} -232 ${side * 96} -218L${side * 104} -130Z" fill="${second}"/><path d="M${side * 62} -166L${side * 84} -200L${side * 92} -146Z" fill="${lighter(second, 0.55)}"/>`
    return { front: `${ear(-1)}${ear(1)}${wearables.headset(look).front}` }
  },
  // On the `face` layer, so front hair falls over the lenses.
  glasses: () => ({
    face: '<g fill="#fff" fill-opacity=".14" stroke="#3a3450" stroke-width="5"><circle cx="-46" cy="28" r="37"/><circle cx="46" cy="28" r="37"/><path d="M-10 22q10 -8 20 0M-83 20l-18 -6M83 20l18 -6" fill="none"/></g>',
  }),
  clip: ({ colours: [, second] }) => ({
    front: `<g transform="translate(72 -56) rotate(28)"><rect x="-24" y="-7" width="48" height="14" rx="7" fill="${second}"/><circle cx="-8" r="3.5" fill="#fff"/><circle cx="8" r="3.5" fill="#fff"/></g>`,
  }),
  // Five petals stand 72 degrees apart; each ellipse is 15 off the middle with a radius of 15, so
  // it touches the point it turns around.
  flower: () => ({
    front: `<g transform="translate(-84 -70)"><g fill="#fff">${[0, 72, 144, 216, 288].map((angle) => `<ellipse cy="-15" rx="11" ry="15" transform="rotate(${angle})"/>`).join('')}</g><circle r="8" fill="#ffc247"/></g>`,
  }),
  bow: ({ colours: [, second] }) => ({
    front: `<g transform="translate(0 -150)" fill="${second}"><path d="M0 0C-20 -34 -66 -40 -66 -6S-24 26 0 0ZM0 0C20 -34 66 -40 66 -6S24 26 0 0Z"/><circle r="13" fill="${darker(second, 0.15)}"/></g>`,
  }),
  // The turned-up edge comes second and covers the lower end of the crown.
  beanie: ({ colours: [, second] }) => ({
    front: `<path d="M-112 -46C-120 -140 -60 -186 0 -186S120 -140 112 -46Q0 -84 -112 -46Z" fill="${second}"/><path d="M-118 -34Q-122 -74 -108 -76Q0 -112 108 -76Q122 -74 118 -34Q0 -74 -118 -34Z" fill="${darker(second, 0.12)}"/>`,
  }),
  cap: ({ colours: [, second] }) => ({
    front: `<path d="M-110 -58C-114 -142 -60 -178 0 -178S114 -142 110 -58Q0 -92 -110 -58Z" fill="${second}"/><path d="M-116 -52Q0 -100 116 -52Q126 -34 112 -30Q0 -72 -112 -30Q-126 -34 -116 -52Z" fill="${darker(second, 0.22)}"/><circle cx="0" cy="-178" r="8" fill="${darker(second, 0.2)}"/>`,
  }),
  // The `face` layer lets long front hair cover them.
  earring: () => ({
    face: '<g fill="#ffd166"><circle cx="-112" cy="66" r="6"/><circle cx="112" cy="66" r="6"/></g>',
  }),
}
