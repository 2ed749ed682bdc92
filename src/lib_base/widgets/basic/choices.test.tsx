// @vitest-environment happy-dom
import { signal } from '@preact/signals'
import { type ComponentChild, render } from 'preact'
import { act } from 'preact/test-utils'
import { afterEach, expect, test } from 'vitest'
import { Radio, Radios, Tab, Tabs } from './choices'

const chosen = signal(0)

/**
 * Resets the choice to a and draws four, of which b is disabled. Choices is another component at
 * each call, so Preact builds the group anew instead of updating the last one.
 */
function show(Choice: typeof Tab | typeof Radio, group: (choices: ComponentChild) => ComponentChild) {
  chosen.value = 0
  const Choices = () => (
    <>
      {group(
        ['a', 'b', 'c', 'd'].map((name, at) => (
          <Choice
            key={name}
            isSelected={at === chosen.value}
            disabled={name === 'b'}
            onClick={() => {
              chosen.value = at
            }}
          >
            {name}
          </Choice>
        )),
      )}
    </>
  )
  render(<Choices />, document.body)
  document.querySelector('button')?.focus()
}

/** The choice that has the focus after each key, and the one that holds. */
async function press(...keys: readonly string[]): Promise<string> {
  const seen: string[] = []
  for (const key of keys) {
    // The group listens, not the button, so the key has to bubble.
    const event = new KeyboardEvent('keydown', { key, bubbles: true })
    await act(() => void document.activeElement?.dispatchEvent(event))
    const marked = document.querySelector('[aria-selected=true], [aria-checked=true]')
    // Focus first, then choice: 'ca' means c has the focus while a still holds.
    seen.push(`${document.activeElement?.textContent}${marked?.textContent}`)
  }
  return seen.join(' ')
}

afterEach(() => render(null, document.body))

test('arrow keys choose the next one that can be had, round and round', async () => {
  show(Tab, (tabs) => <Tabs>{tabs}</Tabs>)
  // Only a, c and d count. Right from d gives index 3 % 3 = 0, so a; left from a gives -1, which
  // at() reads as the last, d. Tabs leave ArrowDown alone, so nothing changes.
  expect(await press('ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowLeft', 'ArrowDown')).toBe(
    'cc dd aa dd dd',
  )
  show(Radio, (radios) => <Radios>{radios}</Radios>)
  expect(await press('ArrowDown', 'ArrowUp', 'ArrowUp')).toBe('cc aa dd')
  show(Radio, (radios) => <Radios isFinal>{radios}</Radios>)
  // With isFinal the focus moves but no click follows, so a holds throughout.
  expect(await press('ArrowDown', 'ArrowRight')).toBe('ca da')
})
