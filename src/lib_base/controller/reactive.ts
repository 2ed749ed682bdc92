import { type Signal, signal } from '@preact/signals'

/**
 * A field of a controller that views subscribe to by reading it. Assigning it redraws just those views.
 *
 *   @reactive accessor balance: number | undefined
 */
export function reactive<This extends object, Value>(
  target: ClassAccessorDecoratorTarget<This, Value>,
  _context: ClassAccessorDecoratorContext<This, Value>,
): ClassAccessorDecoratorResult<This, Value> {
  // The accessor's own storage holds the signal in place of the value.
  const cell = (owner: This) => target.get.call(owner) as unknown as Signal<Value>
  return {
    init: (value) => signal(value) as unknown as Value,
    get() {
      return cell(this).value
    },
    set(value) {
      cell(this).value = value
    },
  }
}
