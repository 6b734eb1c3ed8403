import 'fake-indexeddb/auto'
import { cleanup } from '@testing-library/react'
import { afterEach, beforeAll } from 'vitest'
import { WebSocket } from 'ws'
import { setLanguage } from '../src/i18n/texts.ts'

// Node 20 has no WebSocket, and the one of jsdom breaks.
globalThis.WebSocket = WebSocket as unknown as typeof globalThis.WebSocket

if (typeof document !== 'undefined') {
  beforeAll(() => setLanguage('de'))
  afterEach(cleanup)
}
