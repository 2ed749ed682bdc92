import { glide } from '../../../lib_base/widgets/list/glide'

/** How far below the list's top a section may begin and still be the one that is read. */
const readingLine = 60

/** Keeps the tabs of a list in step with its sections, which carry `data-section`. */
export class SectionScroll {
  #isGliding = false

  constructor(private readonly tell: (index: number) => void) {}

  follow(list: HTMLElement): void {
    if (this.#isGliding) return
    const distances = topsOf(list).map((top) => Math.abs(top - list.scrollTop - readingLine))
    const isAtEnd = list.scrollTop >= list.scrollHeight - list.clientHeight - 1
    const nearest = isAtEnd ? distances.length - 1 : distances.indexOf(Math.min(...distances))
    this.tell(list.scrollTop <= 1 ? 0 : Math.max(0, nearest))
  }

  goTo(list: HTMLElement, index: number): void {
    const top = topsOf(list)[index]
    if (top === undefined) return
    this.tell(index)
    this.#isGliding = true
    const from = list.scrollTop
    const to = Math.min(top - readingLine, list.scrollHeight - list.clientHeight)
    glide(
      list,
      220,
      (left) => {
        list.scrollTop = to + (from - to) * left
      },
      // The list's last scroll event comes up to two frames later, and still belongs to the glide.
      () => requestAnimationFrame(() => requestAnimationFrame(() => (this.#isGliding = false))),
    )
  }
}

const topsOf = (list: HTMLElement): readonly number[] =>
  [...list.querySelectorAll<HTMLElement>('[data-section]')].map(({ offsetTop }) => offsetTop)
