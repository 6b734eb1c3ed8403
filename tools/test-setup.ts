import 'fake-indexeddb/auto'
import { ReadableStream } from 'node:stream/web'
import { cleanup, configure } from '@testing-library/react'
import { afterEach, beforeAll, expect } from 'vitest'
import { WebSocket } from 'ws'
import { setLanguage } from '../src/i18n/texts.ts'

// Node 20 has no WebSocket, and jsdom's is broken. jsdom has no streams.
Object.assign(globalThis, { WebSocket, ReadableStream })

// A slow machine must not fail the tests.
configure({ asyncUtilTimeout: 5000 })

// Browsers hide these messages, too, unless a developer asks for them.
console.debug = () => {}

if (typeof document !== 'undefined') {
  // jsdom has no layout and does not implement scrolling, animations or windows.
  const Observer = class {
    observe() {}
    unobserve() {}
    disconnect() {}
  }
  Object.assign(window, { ResizeObserver: Observer, IntersectionObserver: Observer })
  Element.prototype.scrollIntoView = () => {}
  Element.prototype.getAnimations = () => []
  // jsdom cannot draw. Browsers also return null for a drawing context that they do not support.
  HTMLCanvasElement.prototype.getContext = () => null
  window.focus = () => {}
  // jsdom does not load the style sheets, and heights in rem depend on this size.
  document.body.style.fontSize = '14px'
  // The deployment settings of the host page.
  document.head.innerHTML = '<script type="application/json" id="deployment">{"configuration": "development"}</script>'

  beforeAll(() => setLanguage('de'))
  afterEach(cleanup)
}

// A test fails if the console shows a warning or an error. Tests that cause one on purpose replace the function.
const messages: unknown[][] = []
/** React's advice for a test whose event loads a lazy part. It depends on how much the machine has already loaded. */
const ADVICE = 'A component suspended inside an `act` scope'
for (const level of ['warn', 'error'] as const) {
  const print = console[level]
  console[level] = (...message) => {
    if (String(message[0]).startsWith(ADVICE)) return
    messages.push(message)
    print(...message)
  }
}
afterEach(() => expect(messages.splice(0), 'messages on the console').toEqual([]))
