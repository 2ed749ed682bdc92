/** For a row with a field: a tap on a button there leaves the cursor in the field, and so the phone's keyboard open. */
export function keepKeyboard(event: PointerEvent): void {
  if ((event.target as Element).closest('button')) event.preventDefault()
}
