/** Paper that bursts from below and rains down, as a Lottie movie. */
export function confetti({
  width = 750,
  height = 1624,
  framesPerSecond = 30,
  seconds = 3.2,
  count = 56,
} = {}) {
  let state = 77
  const roll = (from, to) => {
    state = (state * 16807) % 2147483647
    return from + ((to - from) * state) / 2147483647
  }
  const colors = [
    [1, 0.36, 0.56],
    [1, 0.83, 0.3],
    [0.3, 0.82, 1],
    [0.43, 0.9, 0.63],
    [0.72, 0.55, 1],
    [1, 0.56, 0.3],
  ]
  const last = Math.round(framesPerSecond * seconds)
  const fixed = (k) => ({ a: 0, k })
  const moving = (frames) => ({
    a: 1,
    k: frames.map(([t, s, o = [0.3, 0], i = [0.7, 1]]) => ({
      t: Math.round(t),
      s,
      o: { x: o[0], y: o[1] },
      i: { x: i[0], y: i[1] },
    })),
  })
  const layers = Array.from({ length: count }, (_, index) => {
    const side = index % 2 ? 1 : -1
    const from = [width / 2 + side * width * 0.52, height * 0.86]
    const top = [width / 2 - side * roll(-width * 0.42, width * 0.5), roll(height * 0.05, height * 0.55)]
    const end = [top[0] + roll(-90, 90), height + 60]
    const [start, rise] = [roll(0, 8), roll(16, 26)]
    const [w, h] = [roll(14, 26), roll(18, 36)]
    const round = index % 4 === 0
    const turn = roll(-900, 900)
    // Each turns over in its own time.
    const beat = roll(8, 15)
    const flat = Array.from({ length: Math.ceil(last / beat) + 1 }, (_, i) => [
      i * beat,
      [(i + index) % 2 ? 12 : 100, 100],
    ])
    return {
      ty: 4,
      ind: index + 1,
      ip: Math.round(start),
      op: last,
      st: 0,
      ks: {
        o: moving([
          [last - 12, [100]],
          [last - 1, [0]],
        ]),
        r: moving([
          [start, [0], [0.5, 0.5], [0.5, 0.5]],
          [last, [Math.round(turn)]],
        ]),
        p: moving([
          [start, from.map(Math.round), [0.1, 0.6], [0.5, 1]],
          [start + rise, top.map(Math.round), [0.5, 0], [0.8, 0.8]],
          [last, end.map(Math.round)],
        ]),
        a: fixed([0, 0]),
        s: moving(flat),
      },
      shapes: [
        {
          ty: 'gr',
          it: [
            round
              ? { ty: 'el', p: fixed([0, 0]), s: fixed([Math.round(w), Math.round(w)]) }
              : { ty: 'rc', p: fixed([0, 0]), s: fixed([Math.round(w), Math.round(h)]), r: fixed(3) },
            { ty: 'fl', c: fixed([...colors[index % colors.length], 1]), o: fixed(100) },
            {
              ty: 'tr',
              p: fixed([0, 0]),
              a: fixed([0, 0]),
              s: fixed([100, 100]),
              r: fixed(0),
              o: fixed(100),
            },
          ],
        },
      ],
    }
  })
  return {
    v: '5.7.0',
    fr: framesPerSecond,
    ip: 0,
    op: last,
    w: width,
    h: height,
    nm: 'confetti',
    assets: [],
    layers,
  }
}
