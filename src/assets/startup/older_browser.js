// What the app uses and browsers before Chromium 120 lack. index.html loads it there, before the app.
const add = (owner, functions) => {
  for (const [name, value] of Object.entries(functions))
    if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true })
}

add(URL, {
  canParse(url, base) {
    try {
      return Boolean(new URL(url, base))
    } catch {
      return false
    }
  },
})

add(AbortSignal, {
  any(signals) {
    const all = new AbortController()
    for (const each of signals) {
      if (each.aborted) all.abort(each.reason)
      else each.addEventListener('abort', () => all.abort(each.reason), { signal: all.signal })
    }
    return all.signal
  },
})

const ofCopy = (change) =>
  function (...words) {
    const copy = [...this]
    change(copy, ...words)
    return copy
  }
add(Array.prototype, {
  toReversed: ofCopy((copy) => copy.reverse()),
  toSorted: ofCopy((copy, compare) => copy.sort(compare)),
  toSpliced: ofCopy((copy, ...words) => copy.splice(...words)),
  with: ofCopy((copy, index, value) => copy.splice(index, 1, value)),
})

// The app shows only what is dragged as a popover. That has a fixed place, and only has to lie above the
// rest.
add(HTMLElement.prototype, {
  showPopover() {
    this.style.zIndex = 9
  },
})
