/** Three white bars that move with a voice, as a Lottie movie that begins again where it ends. */
export function liveBars() {
  const last = 36
  const fixed = (k) => ({ a: 0, k })
  const heights = [
    [35, 100, 50, 80, 35],
    [100, 40, 90, 30, 100],
    [55, 85, 30, 100, 55],
  ]
  const ease = { o: { x: 0.4, y: 0 }, i: { x: 0.6, y: 1 } }
  const bar = (frames, at) => ({
    ty: 4,
    nm: `bar ${at + 1}`,
    ind: at + 1,
    ip: 0,
    op: last,
    st: 0,
    ks: {
      o: fixed(100),
      r: fixed(0),
      a: fixed([0, 0, 0]),
      p: fixed([9 + at * 11, 20, 0]),
      s: {
        a: 1,
        k: frames.map((height, index) => ({ t: (index * last) / 4, s: [100, height, 100], ...ease })),
      },
    },
    shapes: [
      {
        ty: 'gr',
        it: [
          { ty: 'rc', p: fixed([0, 0]), s: fixed([6, 32]), r: fixed(3) },
          { ty: 'fl', c: fixed([1, 1, 1, 1]), o: fixed(100) },
          { ty: 'tr', p: fixed([0, 0]), a: fixed([0, 0]), s: fixed([100, 100]), r: fixed(0), o: fixed(100) },
        ],
      },
    ],
  })
  return {
    v: '5.7.0',
    fr: 30,
    ip: 0,
    op: last,
    w: 40,
    h: 40,
    nm: 'live',
    ddd: 0,
    assets: [],
    layers: heights.map(bar),
  }
}
