import 'fake-indexeddb/auto'
import { cleanup } from '@testing-library/react'
import { afterEach, beforeAll } from 'vitest'
import { WebSocket } from 'ws'
import { setLanguage } from '../src/i18n/texts.ts'

// Node 20 has no WebSocket, and the one of jsdom breaks.
globalThis.WebSocket = WebSocket as unknown as typeof globalThis.WebSocket

if (typeof document !== 'undefined') {
  // jsdom has no layout, so nothing can be scrolled into view.
  if (typeof Element !== 'undefined') Element.prototype.scrollIntoView = () => {}

  beforeAll(() => setLanguage('de'))
  afterEach(cleanup)
}
