import 'fake-indexeddb/auto'
import { ReadableStream } from 'node:stream/web'
import { cleanup, configure } from '@testing-library/react'
import { afterEach, beforeAll } from 'vitest'
import { WebSocket } from 'ws'
import { setLanguage } from '../src/i18n/texts.ts'

// Node 20 has no WebSocket, and the one of jsdom breaks. jsdom has no streams.
Object.assign(globalThis, { WebSocket, ReadableStream })

// A busy machine is no fault of the code.
configure({ asyncUtilTimeout: 5000 })

if (typeof document !== 'undefined') {
  // jsdom has no layout, so nothing can be scrolled into view.
  Element.prototype.scrollIntoView = () => {}
  // The host page of a development installation.
  document.head.innerHTML = '<script type="application/json" id="deployment">{"configuration": "development"}</script>'

  beforeAll(() => setLanguage('de'))
  afterEach(cleanup)
}
