// The functions that `npm run bench` runs inside the page. Each is serialised separately, so it cannot use anything
// outside its body. List rows have their index in data-index; rows without cells have not loaded yet.
// An element is found before its frame is painted. A `user-blocking` task runs directly after the paint, whereas a
// timer would wait for low-priority work of the page.

/**
 * Measures the time from the last event of this type until all elements of the selector contain the text and are
 * painted.
 */
export async function eventToPaint({ event, selector, text = '' }) {
  let start
  const note = ({ timeStamp }) => {
    start = timeStamp
  }
  addEventListener(event, note, true)
  const isThere = () => {
    const found = [...document.querySelectorAll(selector)]
    return found.length > 0 && found.every(({ textContent }) => textContent.toLowerCase().includes(text))
  }
  while (start === undefined || !isThere()) await new Promise(requestAnimationFrame)
  await scheduler.postTask(() => {}, { priority: 'user-blocking' })
  removeEventListener(event, note, true)
  return performance.now() - start
}

export const isSomeCalled = ([selector, text]) =>
  [...document.querySelectorAll(selector)].some(({ textContent }) => textContent.includes(text))

/**
 * Measures the time from the last event of this type until a click at the position of the element hits the page below:
 * a drawer may still be sliding out.
 */
export async function eventToFree({ event, selector }) {
  let start
  const note = ({ timeStamp }) => {
    start = timeStamp
  }
  addEventListener(event, note, true)
  const isInTheWay = () => {
    const found = document.querySelector(selector)
    const { left, top } = found?.getBoundingClientRect() ?? {}
    return !!found && found.contains(document.elementFromPoint(left + 5, top + 5))
  }
  while (start === undefined || isInTheWay()) await new Promise(requestAnimationFrame)
  removeEventListener(event, note, true)
  return performance.now() - start
}

/** Measures the time from the click on a navigation link to the first rows of another list. */
export async function clickToRows(link) {
  const before = document.querySelector('[role=grid]')
  const start = performance.now()
  ;[...document.querySelectorAll('main a')].find(({ textContent }) => textContent === link).click()
  const isThere = () => {
    const grid = document.querySelector('[role=grid]')
    return grid !== before && grid?.querySelector('[data-index] [role=gridcell]')
  }
  while (!isThere()) await new Promise(requestAnimationFrame)
  await scheduler.postTask(() => {}, { priority: 'user-blocking' })
  return performance.now() - start
}

/** Changes a print option and measures the time until the new document is readable. */
export async function optionToPaper(label) {
  const read = () => document.querySelector('.textLayer')?.textContent
  const before = read()
  const start = performance.now()
  ;[...document.querySelectorAll('label')].find(({ textContent }) => textContent === label).click()
  while (!read() || read() === before) await new Promise(requestAnimationFrame)
  return performance.now() - start
}

/** Clicks the element with this text and measures the time until the new rows, except for the server's part. */
export async function choiceToRows({ selector, text }) {
  const grid = document.querySelector('[role=grid]')
  const shown = () => grid.querySelector('[data-index="0"]')?.textContent
  grid.scrollTop = 0
  await new Promise((later) => setTimeout(later, 300))
  const before = shown()
  performance.clearResourceTimings()
  const asked = performance.now()
  ;[...document.querySelectorAll(selector)].find(({ textContent }) => textContent === text).click()
  while (shown() === before) await new Promise(requestAnimationFrame)
  await scheduler.postTask(() => {}, { priority: 'user-blocking' })
  const request = performance
    .getEntriesByType('resource')
    .find(({ name, startTime }) => name.endsWith('/graphql') && startTime >= asked)
  return performance.now() - asked - request.duration
}

export async function timeWithoutRows(duration) {
  const grid = document.querySelector('[role=grid]').getBoundingClientRect()
  const end = performance.now() + duration
  let waited = 0
  let last = performance.now()
  while (last < end) {
    await new Promise(requestAnimationFrame)
    const now = performance.now()
    const isWaiting = [...document.querySelectorAll('[data-index]:not(:has([role=gridcell]))')].some(
      (row) => row.getBoundingClientRect().top < grid.bottom,
    )
    if (isWaiting) waited += now - last
    last = now
  }
  return waited
}

/** Scrolls page by page until this row has loaded. */
export async function loadRows(count) {
  const grid = document.querySelector('[role=grid]')
  const height = document.querySelector('[data-index]').offsetHeight
  for (let row = 0; row < count; row += 50) {
    grid.scrollTop = row * height
    do await new Promise((later) => setTimeout(later, 20))
    while (!grid.querySelector(`[data-index="${row}"] [role=gridcell]`))
  }
}

/**
 * Scrolls to a row and waits until it has loaded. Uses an observer, because polling would be part of the measurement.
 */
export async function showRow(row) {
  const grid = document.querySelector('[role=grid]')
  const isThere = () => grid.querySelector(`[data-index="${row}"] [role=gridcell]`)
  await new Promise((arrived) => {
    const observer = new MutationObserver(() => isThere() && arrived(observer.disconnect()))
    observer.observe(grid, { childList: true, subtree: true })
    grid.scrollTop = row * document.querySelector('[data-index]').offsetHeight
  })
  await new Promise((later) => setTimeout(later, 100))
}

/** Scrolls and returns the longest frame in ms and the frames per second. */
export async function scrollFrames({ speed, seconds, scroller = '[role=grid]' }) {
  const grid = document.querySelector(scroller)
  grid.scrollTop = 0
  await new Promise((later) => setTimeout(later, 500))
  let last = await new Promise(requestAnimationFrame)
  const end = last + seconds * 1000
  let longest = 0
  let count = 0
  while (last < end) {
    const now = await new Promise(requestAnimationFrame)
    longest = Math.max(longest, now - last)
    count++
    grid.scrollTop += ((now - last) / 1000) * speed
    last = now
  }
  return { longest, rate: count / seconds }
}

/** The longest frame within this time in ms. */
export async function longestFrameFor(duration) {
  let last = await new Promise(requestAnimationFrame)
  const end = last + duration
  let longest = 0
  while (last < end) {
    const now = await new Promise(requestAnimationFrame)
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}

/** The average blank part of the list while scrolling, in percent. */
export async function whiteShare({ speed, seconds }) {
  const grid = document.querySelector('[role=grid]')
  grid.scrollTop = 0
  await new Promise((later) => setTimeout(later, 500))
  const place = grid.getBoundingClientRect()
  const top = document.querySelector('[data-index="0"]').getBoundingClientRect().top
  let last = await new Promise(requestAnimationFrame)
  const end = last + seconds * 1000
  const shares = []
  while (last < end) {
    const now = await new Promise(requestAnimationFrame)
    grid.scrollTop += ((now - last) / 1000) * speed
    last = now
    // The current rows have been painted. The list receives the new scroll position only in the next frame.
    const heights = [...grid.querySelectorAll('[data-index]:has([role=gridcell])')].map((row) => {
      const { top: from, bottom: to } = row.getBoundingClientRect()
      return Math.max(0, Math.min(to, place.bottom) - Math.max(from, top))
    })
    shares.push(1 - heights.reduce((sum, height) => sum + height, 0) / (place.bottom - top))
  }
  return (100 * shares.reduce((sum, share) => sum + share, 0)) / shares.length
}

/**
 * Runs before the scripts of the page. Records when an element appears, and how far elements move after they were
 * drawn.
 */
export function watchStart(wanted) {
  window.moved = 0
  new PerformanceObserver((list) => {
    for (const { previousRect: from, currentRect: to } of list.getEntries().flatMap(({ sources }) => sources))
      window.moved = Math.max(window.moved, Math.abs(to.x - from.x), Math.abs(to.y - from.y))
  }).observe({ type: 'layout-shift', buffered: true })
  const look = () => {
    if (document.querySelector(wanted)) window.seenAt = performance.now()
    else requestAnimationFrame(look)
  }
  look()
}

export const loadedScripts = () =>
  performance.getEntriesByType('resource').flatMap(({ name }) => /assets\/(.*\.js)$/.exec(name)?.[1] ?? [])
