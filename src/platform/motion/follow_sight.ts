/**
 * Tells whether an element can be seen, first soon after the call and then whenever that changes: not outside the
 * screen, nor on a page that another one covers. The result ends it.
 */
export function followSight(element: Element, tell: (isSeen: boolean) => void): () => void {
  const observer = new IntersectionObserver((entries) => tell(entries.at(-1)?.isIntersecting === true))
  observer.observe(element)
  return () => observer.disconnect()
}
