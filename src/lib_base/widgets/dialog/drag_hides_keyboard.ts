let isDragging = false

/** Handlers for what holds a scroller: whoever scrolls it with a finger is done typing, and gets the keyboard's room. */
export const dragHidesKeyboard = {
  onTouchMove() {
    isDragging = true
  },
  onTouchEnd() {
    isDragging = false
  },
  onScrollCapture(event: Event) {
    const field = document.activeElement
    // The browser scrolls too, to show the field. And a long text may scroll in its own field.
    if (isDragging && field !== event.target && field instanceof HTMLElement) field.blur()
  },
}
