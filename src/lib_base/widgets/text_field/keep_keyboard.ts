/** Of a row with a field: a tap on a button leaves the cursor there, and so the phone's keyboard open. */
export function keepKeyboard(event: PointerEvent): void {
  if ((event.target as Element).closest('button')) event.preventDefault()
}
