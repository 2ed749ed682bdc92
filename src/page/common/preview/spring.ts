/** How fast it pulls, as the frequency of a spring that never swings. */
const stiffness = 0.018

/** Brings numbers to rest where they belong, going on at the speed that they have. */
export class Spring<Name extends string> {
  #frame = 0

  constructor(private readonly draw: (values: Readonly<Record<Name, number>>, isOver: boolean) => void) {}

  /** Speeds are per millisecond. */
  start(
    from: Readonly<Record<Name, number>>,
    to: Readonly<Record<Name, number>>,
    speeds: { readonly [name in Name]?: number },
  ): void {
    this.stop()
    const names = Object.keys(to) as Name[]
    const start = performance.now()
    const step = () => {
      const ms = performance.now() - start
      const at = (name: Name) => {
        const distance = from[name] - to[name]
        const pull = (speeds[name] ?? 0) + stiffness * distance
        return to[name] + (distance + pull * ms) * Math.exp(-stiffness * ms)
      }
      const isOver = ms > 500
      this.draw(
        isOver ? to : (Object.fromEntries(names.map((name) => [name, at(name)])) as typeof from),
        isOver,
      )
      if (!isOver) this.#frame = requestAnimationFrame(step)
    }
    step()
  }

  stop(): void {
    cancelAnimationFrame(this.#frame)
  }
}
